import type { ReactNode } from "react";
import styles from "./shortcut_picker.module.css";

/** Marks what is still being tried out. */
export function BetaTag({ children }: { children?: ReactNode }) {
  return (
    <span className={styles.beta}>
      <strong>beta</strong> {children}
    </span>
  );
}
