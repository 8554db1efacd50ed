/*
 * Draws a labelled list whose rows are buttons with a picture, a name and, where given, details
 * and a month.
 */
import type { ReactNode } from "react";
import { ButtonBase } from "../../../design/core/button_base";
import { ListItemText } from "../../../design/core/list";
import { Right } from "../../../design/icons/right";
import { t } from "../../../strings";
import styles from "./journal_rows.module.css";

interface JournalRowProps {
  picture: ReactNode;
  name: string;
  details?: string;
  /** Seconds of the newest post. */
  date?: number;
  onClick: () => void;
}

/** A child or a class, with the month in which it was last busy. */
export function JournalRow({ picture, name, details, date, onClick }: JournalRowProps) {
  // The date comes in seconds and is formatted from milliseconds: 1700000000 becomes
  // 1700000000000, which is November 2023. Just an undefined date is left out, so 0 would still
  // show a month.
  return (
    <li>
      <ButtonBase className={styles.row} onClick={onClick}>
        {picture}
        <ListItemText primary={name} secondary={details} isWhole />
        {date !== undefined && (
          <span className={styles.date}>{t("dates:monthAndYear", { date: date * 1000 })}</span>
        )}
        <Right size={20} />
      </ButtonBase>
    </li>
  );
}

export function JournalRows({ label, children }: { label: string; children: ReactNode }) {
  return (
    <ul aria-label={label} className={styles.rows}>
      {children}
    </ul>
  );
}
