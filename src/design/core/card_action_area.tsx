import { ButtonBase, type ButtonBaseProps } from "./button_base";
import styles from "./card_action_area.module.css";
import { joinClasses } from "./join_classes";

/** Makes what it holds one button, where there is something to do. */
export function CardActionArea({ className, ...props }: ButtonBaseProps) {
  if (!props.onClick) return props.children;
  return <ButtonBase {...props} className={joinClasses(styles.actionArea, className)} />;
}
