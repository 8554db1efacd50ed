import { ButtonBase, type ButtonBaseProps } from "../../design/core/button_base";
import { joinClasses } from "../../design/core/palette";
import styles from "./image_button.module.css";

interface ImageButtonProps extends Omit<ButtonBaseProps, "color"> {
  /** Its ground; that of its content while it is the active one. */
  color?: string;
  size?: "small" | "medium" | "large" | "x-large";
  isActive?: boolean;
}

/** One of several round buttons, of which one may be active. */
export function ImageButton({
  color = "var(--primary)",
  size = "medium",
  isActive,
  className,
  style,
  ...props
}: ImageButtonProps) {
  return (
    <ButtonBase
      aria-current={isActive}
      {...props}
      className={joinClasses(styles.button, styles[size], isActive && styles.active, className)}
      style={{ ...style, "--own": color } as typeof style}
    />
  );
}
