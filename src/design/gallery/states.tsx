import type { ReactNode } from "react";
import styles from "./gallery.module.css";

/** A row of one component's states under its name. */
export function States({ of, children }: { of: string; children: ReactNode }) {
  return (
    <section>
      <h2 style={{ font: "var(--textLead)", fontWeight: 700 }}>{of}</h2>
      <div className={styles.states}>{children}</div>
    </section>
  );
}
