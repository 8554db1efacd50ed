import { joinClasses } from "../../design/core/join_classes";
import styles from "./divider.module.css";

interface DividerProps {
  displayText: string;
  color?: "secondary" | "danger";
}

/** A line with a word in it, such as "or". */
export function Divider({ displayText, color = "danger" }: DividerProps) {
  return <div className={joinClasses(styles.divider, styles[color])}>{displayText}</div>;
}
