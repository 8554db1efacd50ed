import { ButtonBase, type ButtonBaseProps } from "../../design/core/button_base";
import { joinClasses } from "../../design/core/join_classes";
import styles from "./circle_button.module.css";

export interface CircleButtonProps extends ButtonBaseProps {
  color?: "primary" | "secondary" | "action" | "danger";
  size?: "small" | "medium" | "large" | "x-large";
}

/** A round button around an icon or a few letters. With an icon alone it needs an `aria-label`. */
export function CircleButton({
  color = "secondary",
  size = "medium",
  className,
  ...props
}: CircleButtonProps) {
  return (
    <ButtonBase {...props} className={joinClasses(styles.button, styles[color], styles[size], className)} />
  );
}
