/*
 * Frames its children as a section under a heading, with an optional New chip beside the title. A
 * caller's class is joined to the panel's own, so it adds to the styling and does not replace it.
 */
import type { ReactNode } from "react";
import { Chip } from "../../design/core/chip";
import { joinClasses } from "../../design/core/join_classes";
import styles from "./district.module.css";

interface PanelProps {
  title: string;
  isNew?: boolean;
  testId?: string;
  className?: string;
  children: ReactNode;
}

export function Panel({ title, isNew, testId, className, children }: PanelProps) {
  return (
    <section data-testid={testId} className={joinClasses(styles.panel, className)}>
      <header>
        <h2>{title}</h2>
        {isNew && <Chip size="small" label="New" />}
      </header>
      <div>{children}</div>
    </section>
  );
}
