import type { ComponentProps, ReactNode } from "react";
import { DownArrow } from "../icons/down_arrow";
import styles from "./accordion.module.css";
import { joinClasses } from "./join_classes";

interface AccordionProps extends ComponentProps<"details"> {
  summary: ReactNode;
}

/** A row that opens to show more. Those with the same `name` close each other. */
export function Accordion({ summary, className, children, ...props }: AccordionProps) {
  return (
    <details {...props} className={joinClasses(styles.accordion, className)}>
      <summary className={styles.summary}>
        <span className={styles.words}>{summary}</span>
        <DownArrow size={16} className={styles.arrow} />
      </summary>
      {children}
    </details>
  );
}
