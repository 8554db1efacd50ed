import type { ReactNode } from "react";
import styles from "./making.module.css";

interface StepBarProps {
  title: ReactNode;
  /** The way back or out. */
  start?: ReactNode;
  /** What goes on. */
  children?: ReactNode;
}

/** Above each step of a post: where one is, and the ways on and back. */
export function StepBar({ title, start, children }: StepBarProps) {
  return (
    <header className={styles.bar}>
      <div className={styles.start}>{start}</div>
      <h1 className={styles.title}>{title}</h1>
      <div className={styles.end}>{children}</div>
    </header>
  );
}
