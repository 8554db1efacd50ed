/*
 * Draws a card's head in the order avatar, words, action, with the title and the optional
 * subheader together in the middle.
 */
import type { ReactNode } from "react";
import styles from "./card_header.module.css";
import { joinClasses } from "./join_classes";

interface CardHeaderProps {
  avatar?: ReactNode;
  title: ReactNode;
  subheader?: ReactNode;
  /** Stands at the end. */
  action?: ReactNode;
  className?: string;
}

export function CardHeader({ avatar, title, subheader, action, className }: CardHeaderProps) {
  // An undefined or empty `subheader` leaves out its div as well, so no empty one remains after
  // the title.
  return (
    <div className={joinClasses(styles.header, className)}>
      {avatar}
      <div className={styles.words}>
        <div className={styles.title}>{title}</div>
        {subheader && <div className={styles.subheader}>{subheader}</div>}
      </div>
      {action}
    </div>
  );
}
