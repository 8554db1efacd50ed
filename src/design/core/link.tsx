import { ButtonBase, type ButtonBaseProps } from "./button_base";
import styles from "./link.module.css";
import { joinClasses } from "./join_classes";

/** Leads somewhere with `to` or `href`, and looks the same where it only does something. */
export function Link({ className, ...props }: ButtonBaseProps) {
  return <ButtonBase {...props} className={joinClasses(styles.link, className)} />;
}
