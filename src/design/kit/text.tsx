import { joinClasses } from "../core/join_classes";
import { useElementProps, type KitProps } from "../layout/kit_props";
import styles from "./text.module.css";

/** Words in the app's type and colour, until a style says otherwise. */
export function Text({ className, ...props }: KitProps<"span">) {
  return <span {...useElementProps<"span">(props)} className={joinClasses(styles.text, className)} />;
}
