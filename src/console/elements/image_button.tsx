import type { CSSProperties } from "react";
import { CircleButton, type CircleButtonProps } from "./circle_button";

interface ImageButtonProps extends Omit<CircleButtonProps, "color"> {
  /** Its ground; that of its content while it is the active one. */
  color?: string;
  isActive?: boolean;
}

/** One of several round buttons, of which one may be active. */
export function ImageButton({ color = "var(--primary)", isActive, style, ...props }: ImageButtonProps) {
  const ground = isActive ? "var(--backgroundPrimary)" : color;
  const look = {
    "--ground": ground,
    "--pointed": ground,
    color: isActive ? color : "#fff",
    borderColor: color,
  };
  return <CircleButton aria-current={isActive} {...props} style={{ ...style, ...look } as CSSProperties} />;
}
