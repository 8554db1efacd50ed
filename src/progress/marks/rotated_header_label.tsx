import type { ReactNode } from "react";
import styles from "./rotated_header_label.module.css";

/** Runs from top to bottom, so that narrow columns can have long names. */
export function RotatedHeaderLabel({ primary, secondary }: { primary: ReactNode; secondary?: ReactNode }) {
  return (
    <span className={styles.label}>
      <span dir="auto" className={styles.primary}>
        {primary}
      </span>
      {secondary && <span className={styles.secondary}>{secondary}</span>}
    </span>
  );
}
