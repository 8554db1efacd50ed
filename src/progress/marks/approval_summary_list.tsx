/*
 * Lists the counts it is given, one line with an icon for each status that has any. The icon goes
 * without a title, as the text beside it names the status.
 */
import type { APPROVAL_STATUS } from "../../core/records/enums";
import { t } from "../../strings";
import styles from "./approval_summary_list.module.css";
import { ApprovalStatusIcon, STATUSES } from "./statuses";

interface ApprovalSummaryListProps {
  countByApprovalStatus: ReadonlyMap<APPROVAL_STATUS | undefined, number>;
}

/** How many there are of each status, from the least done to the most. */
export function ApprovalSummaryList({ countByApprovalStatus }: ApprovalSummaryListProps) {
  // Missing and zero counts both drop out here, which the `!` below relies on. The order is that
  // of STATUSES, not of the map passed in.
  const lines = [...STATUSES].filter(([status]) => countByApprovalStatus.get(status));
  return (
    <ul className={styles.list}>
      {lines.map(([status, { count }]) => (
        <li key={String(status)}>
          <ApprovalStatusIcon approvalStatus={status} includeTitleAccess={false} />
          {t(count as "progressDashboard:doneCount", { count: countByApprovalStatus.get(status)! })}
        </li>
      ))}
    </ul>
  );
}
