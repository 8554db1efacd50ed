/*
 * Supplies the pieces that the activity report and the skill report share: a header with the
 * student, a list row with date, stars and link, and placeholders for the time of loading. They
 * depend on their props alone and hold no state. Times come in as seconds and are multiplied by
 * 1000 before they are formatted.
 */
import type { ReactNode } from "react";
import type { StudentRecord } from "../../core/records/class_info";
import { Avatar } from "../../design/core/avatar";
import { CloseButton } from "../../design/core/close_button";
import { DialogTitle } from "../../design/core/dialog";
import { IconButton } from "../../design/core/icon_button";
import { Skeleton } from "../../design/core/skeleton";
import { Link as LinkIcon } from "../../design/icons/link";
import { t } from "../../strings";
import { formatDate } from "../../strings/dates";
import { StarRating } from "../marks/stars";
import styles from "./report.module.css";

interface ReportHeaderProps {
  student: StudentRecord;
  onClose: () => void;
  /**
   * Stands in bold below the date; the skill report passes neither this nor summary.
   */
  summaryText?: string;
  summary?: ReactNode;
}

export function ReportHeader({ student, onClose, summaryText, summary }: ReportHeaderProps) {
  // A missing last_seen_time leads to the "noLastSeenDate" text in place of a date.
  const { display_name, profile_photo_url, last_seen_time } = student;
  return (
    <header className={styles.header}>
      <CloseButton onClick={onClose} className={styles.onScreen} />
      <Avatar src={profile_photo_url} size={64} imageOnly />
      <div className={styles.student}>
        <DialogTitle dir="auto" className={styles.name}>
          {display_name}
        </DialogTitle>
        <span>
          {last_seen_time ? formatDate(last_seen_time * 1000, "LL") : t("progressDashboard:noLastSeenDate")}
        </span>
        {summaryText && <strong>{summaryText}</strong>}
      </div>
      {summary}
    </header>
  );
}

interface ReportListItemProps {
  title?: string;
  chip?: ReactNode;
  /** Seconds since 1970. */
  timestamp?: number;
  score?: number;
  /**
   * Indexed by the score itself, so the rating scale is one less than the length: five colors give
   * a scale of 4, and a score of 3 takes colors[3].
   */
  colors: readonly string[];
  link?: string;
}

/**
 * A missing score becomes 0 and draws no stars. The link icon needs a link, so a row for something
 * that cannot be opened simply goes without it.
 */
export function ReportListItem({ title, chip, timestamp, score = 0, colors, link }: ReportListItemProps) {
  return (
    <li className={styles.item}>
      <div className={styles.words}>
        <span dir="auto">
          {title} {chip}
        </span>
        {timestamp && <span className={styles.date}>{formatDate(timestamp * 1000, "LL")}</span>}
        {score > 0 && <StarRating score={score} ratingScale={colors.length - 1} starColor={colors[score]} />}
      </div>
      {link && (
        <IconButton
          aria-label="Student Link"
          testId=":click-student-link"
          href={link}
          target="_blank"
          className={styles.onScreen}
        >
          <LinkIcon />
        </IconButton>
      )}
    </li>
  );
}

/** While columns are still on their way. */
export function ReportPlaceholders() {
  // Three sections with 3, 2 and 1 lines. Their headings narrow from 240 to 220 and 200, while the
  // lines within a section widen from 160 in steps of 20.
  return (
    <div className={styles.body}>
      {[0, 1, 2].map((section) => (
        <div key={section}>
          <div className={styles.placeholder}>
            <Skeleton variant="circle" width={36} height={36} />
            <Skeleton width={240 - 20 * section} />
          </div>
          {Array.from({ length: 3 - section }, (_, line) => (
            <div key={line} className={styles.placeholder}>
              <Skeleton width={160 + 20 * line} />
              <Skeleton variant="circle" width={36} height={36} />
            </div>
          ))}
        </div>
      ))}
    </div>
  );
}
