import type { CSSProperties, ReactNode } from "react";
import styles from "./truncate.module.css";

interface TruncateProps {
  display?: CSSProperties["display"];
  children: ReactNode;
}

/** Keeps its content on one line and ends it with "…" where it is too long. */
export function Truncate({ display = "inline", children }: TruncateProps) {
  // Only boxes can be cut.
  const box = display === "inline" ? "inline-block" : display;
  return (
    <div className={styles.truncate} style={{ display: box }}>
      {children}
    </div>
  );
}
