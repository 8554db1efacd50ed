import { joinClasses } from "../core/join_classes";
import { useElementProps, type KitProps } from "../layout/kit_props";
import styles from "./text.module.css";

/** Words whose style follows the size of the editor's window. Elsewhere any element does. */
export function Text({ className, ...props }: KitProps<"span">) {
  return <span {...useElementProps<"span">(props)} className={joinClasses(styles.text, className)} />;
}
