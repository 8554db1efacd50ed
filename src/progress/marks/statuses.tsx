import { APPROVAL_STATUS } from "../../core/records/enums";
import { CheckCircle } from "../../design/icons/check_circle";
import type { Icon } from "../../design/icons/create_icon";
import { Draft } from "../../design/icons/draft";
import { NotStarted } from "../../design/icons/not_started";
import { TimeClock } from "../../design/icons/time_clock";
import { t, type TextKey } from "../../strings";

interface StatusLook {
  /** Each has a shape of its own, so that nobody needs the colours. */
  mark: Icon;
  color: string;
  label: TextKey;
  /** Takes the number as `count`. */
  count: TextKey;
  /** What a press on such an answer is recorded as. */
  event: string;
}

const NOT_STARTED: StatusLook = {
  mark: NotStarted,
  color: "#962D3D",
  event: "openItemModal",
  label: "progressDashboard:notStartedLabel",
  count: "progressDashboard:notStartedCount",
};

/** What can have become of an activity, from the least to the most. */
export const STATUSES: ReadonlyMap<APPROVAL_STATUS | undefined, StatusLook> = new Map([
  [APPROVAL_STATUS.NOT_STARTED, NOT_STARTED],
  [
    APPROVAL_STATUS.DRAFT,
    {
      mark: Draft,
      color: "var(--draft)",
      event: "openItemModal::draft",
      label: "progressDashboard:draftLabel",
      count: "progressDashboard:draftCount",
    },
  ],
  [
    APPROVAL_STATUS.TO_BE_REVIEWED,
    {
      mark: TimeClock,
      color: "var(--success)",
      event: "openItemModal::unapproved",
      label: "progressDashboard:unapprovedLabel",
      count: "progressDashboard:unapprovedCount",
    },
  ],
  [
    APPROVAL_STATUS.APPROVED,
    {
      mark: CheckCircle,
      color: "var(--success)",
      event: "openItemModal::approved",
      label: "progressDashboard:doneLabel",
      count: "progressDashboard:doneCount",
    },
  ],
] as const);

/** A rejected answer has still to be given. */
export const lookOf = (status: APPROVAL_STATUS | undefined): StatusLook =>
  STATUSES.get(status) ?? NOT_STARTED;

interface ApprovalStatusIconProps {
  approvalStatus?: APPROVAL_STATUS;
  /** False where words beside it say the same. */
  includeTitleAccess?: boolean;
  className?: string;
}

export function ApprovalStatusIcon({
  approvalStatus,
  includeTitleAccess = true,
  className,
}: ApprovalStatusIconProps) {
  const { mark: Mark, color, label } = lookOf(approvalStatus);
  return <Mark color={color} title={includeTitleAccess ? t(label) : undefined} className={className} />;
}
