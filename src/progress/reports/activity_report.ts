/*
 * Builds a report on one student from the columns of the grid: a text to paste, the counts behind
 * it, and the activities grouped by status. Answers are collected first, then grouped in the order
 * of STATUSES, then narrowed by the filters, and the text and counts come from what is left. The
 * link of an activity is worked out separately, so that it can be had without a report.
 */
import { meaningOf, statesWhere, type StateInClass } from "../../core/records/activity_states";
import { APPROVAL_STATUS } from "../../core/records/enums";
import type { ActivityResponse, GridActivity } from "../../core/records/progress";
import type { StudentRecord } from "../../core/records/class_info";
import { t } from "../../strings";
import type { ActivityColumn } from "../data/columns";
import { STATUSES } from "../marks/statuses";
import { getActivityAppLink } from "./links";

interface ReportedActivity {
  activity: GridActivity;
  response: ActivityResponse;
}

interface ActivityReport {
  plainTextReport: string;
  assignedCount: number;
  countByApprovalStatus: ReadonlyMap<APPROVAL_STATUS | undefined, number>;
  /** All of them, from the least done to the most. */
  activitiesByStatus: ReadonlyMap<APPROVAL_STATUS | undefined, readonly ReportedActivity[]>;
}

/**
 * A list left out lets everything through, while an empty one lets nothing through.
 */
interface ReportFilters {
  statuses?: readonly APPROVAL_STATUS[];
  states?: readonly StateInClass[];
  hidesPrivate?: boolean;
}

/** What families get to read: what waits for the teacher, or is still to come, isn't theirs yet. */
export const FOR_FAMILIES: ReportFilters = {
  statuses: [APPROVAL_STATUS.APPROVED, APPROVAL_STATUS.NOT_STARTED, APPROVAL_STATUS.DRAFT],
  states: statesWhere(({ isShown }) => isShown),
  hidesPrivate: true,
};

/** What a student has done, as text that can be pasted into a message. */
export function buildActivityReport(
  student: Pick<StudentRecord, "display_name" | "person_id">,
  columns: readonly ActivityColumn[],
  ratingScale: number,
  { statuses, states, hidesPrivate }: ReportFilters = {},
): ActivityReport {
  // Columns without a cell for this student add nothing. Private answers go here, before the
  // grouping, so they are missing from every part of the result.
  const all = columns.flatMap(({ activity, cells }) => {
    const response = cells.get(student.person_id);
    return response && !(hidesPrivate && response.is_for_teachers) ? [{ activity, response }] : [];
  });
  const activitiesByStatus = new Map(
    [...STATUSES.keys()]
      .map((status) => [status, all.filter(({ response }) => response.approval_status === status)] as const)
      .filter(([, activities]) => activities.length),
  );
  // Statuses and states narrow the text and the counts, but not activitiesByStatus. With
  // FOR_FAMILIES, an answer that waits for review stays in that map and is not counted. Groups
  // emptied by the states go too, so no line counts zero.
  const reported = [...activitiesByStatus]
    .filter(([status]) => !statuses || statuses.includes(status!))
    .map(
      ([status, some]) =>
        [status, some.filter(({ activity }) => !states || states.includes(activity.state))] as const,
    )
    .filter(([, activities]) => activities.length);
  const counts = new Map(reported.map(([status, activities]) => [status, activities.length]));
  // The total covers what is reported, not all that was assigned: three approved and two drafts
  // left by the filters read as three of five.
  const assignedCount = [...counts.values()].reduce((sum, count) => sum + count, 0);
  const countLine = (status: APPROVAL_STATUS | undefined) =>
    t(STATUSES.get(status)!.count as "progressDashboard:doneCount", { count: counts.get(status)! });

  const lines = [
    t("progressDashboard:studentReportTitle", { studentName: student.display_name }),
    t("progressDashboard:completedActivitiesCount", {
      completedCount: counts.get(APPROVAL_STATUS.APPROVED) ?? 0,
      totalCount: assignedCount,
    }),
    "",
    t("progressDashboard:summaryColumnHeader"),
    ...reported.map(([status]) => countLine(status)),
    "",
    ...reported.flatMap(([status, activities]) => [
      countLine(status),
      "",
      ...activities.flatMap((one) => [...linesOf(one, ratingScale), ""]),
      "",
    ]),
  ];
  // Each line ends with a break, the last one included.
  return {
    plainTextReport: lines.map((line) => `${line}\n`).join(""),
    assignedCount,
    countByApprovalStatus: counts,
    activitiesByStatus,
  };
}

/**
 * The title, then the rating and the link where there are any. A missing score counts as 0, and
 * neither gets a rating line.
 */
function linesOf({ activity, response }: ReportedActivity, ratingScale: number): string[] {
  const { score = 0 } = response;
  const link = activityLink({ activity, response });
  return [
    titleOf(activity),
    ...(score > 0 ? [t("progressDashboard:skillRating", { score, ratingScale })] : []),
    ...(link ? [`(${link})`] : []),
  ];
}

/**
 * Archived and scheduled go before the date, which is looked at for other states only. Without a
 * date the bare name stands.
 */
function titleOf({ name: activityName, state, publish_date }: GridActivity): string {
  if (state === "archived") return t("progressDashboard:archivedActivityName", { activityName });
  if (state === "scheduled") return t("progressDashboard:scheduledActivityName", { activityName });
  if (!publish_date) return activityName;
  return t("progressDashboard:activityNameAndDate", { activityName, publishDate: publish_date * 1000 });
}

/** Nobody can begin what isn't open. */
export function activityLink({ activity, response }: ReportedActivity): string | undefined {
  // Both must hold: an answer already begun keeps its link even when the activity is no longer
  // open.
  const isClosed =
    response.approval_status === APPROVAL_STATUS.NOT_STARTED && !meaningOf(activity.state).isOpen;
  return isClosed ? undefined : getActivityAppLink(activity.prompt_id);
}
