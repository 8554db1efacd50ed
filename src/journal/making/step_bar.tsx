import type { ReactNode } from "react";
import { useNewPageFocus } from "../../console/elements/new_page_focus";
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
  const heading = useNewPageFocus(title);
  return (
    <header className={styles.bar}>
      <div className={styles.start}>{start}</div>
      <h1 {...heading} className={styles.title}>
        {title}
      </h1>
      <div className={styles.end}>{children}</div>
    </header>
  );
}
