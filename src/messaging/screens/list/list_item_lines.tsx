import type { ReactNode } from "react";
import { joinClasses } from "../../../design/core/join_classes";
import { Truncate } from "../../../design/text/truncate";
import styles from "./list_item_lines.module.css";

/** More than a line shows. Whoever hears a list hears all of it, for each row. */
const BEGINNING = /^.{120}(?=.)/su;

/** Of a message, for its row. */
export function beginningOf(words: string): string {
  const [beginning] = BEGINNING.exec(words) ?? [];
  return beginning ? `${beginning}…` : words;
}

interface ListItemLinesProps {
  picture: ReactNode;
  title: ReactNode;
  subtitle?: ReactNode;
  /** Before the subtitle. */
  icon?: ReactNode;
  time?: ReactNode;
  snippet?: ReactNode;
  isUnread?: boolean;
  isSelected?: boolean;
}

/** A picture and up to three lines, each cut where it is too long. */
export function ListItemLines(props: ListItemLinesProps) {
  const { picture, title, subtitle, icon, time, snippet, isUnread, isSelected } = props;
  return (
    <div className={joinClasses(styles.lines, isUnread && styles.unread, isSelected && styles.selected)}>
      <span className={styles.picture}>{picture}</span>
      <div className={styles.words}>
        {title}
        {(subtitle || time) && (
          <div className={styles.second}>
            <span className={styles.subtitle}>
              {icon}
              <Truncate>{subtitle}</Truncate>
            </span>
            {time}
          </div>
        )}
        {snippet && (
          <Truncate display="block" className={styles.snippet}>
            {snippet}
          </Truncate>
        )}
      </div>
    </div>
  );
}
