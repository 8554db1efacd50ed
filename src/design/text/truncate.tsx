import type { ReactNode } from "react";
import { joinClasses } from "../core/join_classes";
import styles from "./truncate.module.css";

interface TruncateProps {
  children: ReactNode;
  display?: "inline" | "block";
  className?: string;
}

/** People's words on one line. What doesn't fit is cut off at their end: in Arabic that is on the left. */
export function Truncate({ children, display = "inline", className }: TruncateProps) {
  return (
    <span dir="auto" className={joinClasses(styles[display], className)}>
      {children}
    </span>
  );
}
