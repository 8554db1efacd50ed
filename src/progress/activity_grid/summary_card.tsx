/*
 * Lays out the card that the heads of the activities grid show on hover. The caller brings
 * finished texts and a picture; the status supplies the border colour and the counts in the list.
 */
import type { ReactNode } from "react";
import type { StateInClass } from "../../core/records/activity_states";
import { ApprovalSummaryList } from "../marks/approval_summary_list";
import { ActivityStateChip } from "../marks/activity_state_chip";
import type { ProgressStatus } from "./progress_status";
import styles from "./summary_card.module.css";

interface SummaryCardProps {
  picture: ReactNode;
  title: string;
  /** When a student was last seen, or an activity was given. */
  date: string;
  /** "3/4 …" */
  completed: string;
  /**
   * Should come from the same responses as the completed text, or the two would disagree.
   */
  status: ProgressStatus;
  /**
   * Left out for students; a chip appears only for a state other than "published".
   */
  state?: StateInClass;
}

/** A student, or an activity, in a few lines. */
export function SummaryCard({ picture, title, date, completed, status, state }: SummaryCardProps) {
  return (
    <div className={styles.card} style={{ borderInlineStartColor: status.progressStatusColor }}>
      {picture}
      <div className={styles.words}>
        {state && state !== "published" && <ActivityStateChip size="small" state={state} />}
        <strong dir="auto">{title}</strong>
        <span>{date}</span>
        <span>{completed}</span>
        <ApprovalSummaryList countByApprovalStatus={status.countByApprovalStatus} />
      </div>
    </div>
  );
}
