import { observer } from "mobx-react-lite";
import { useCallback } from "react";
import { APPROVAL_STATUS } from "../../core/records/enums";
import type { ActivityResponse, GridActivity } from "../../core/records/progress";
import type { StudentRecord } from "../../core/records/school";
import { ButtonBase } from "../../design/core/button_base";
import { Skeleton } from "../../design/core/skeleton";
import { t } from "../../strings";
import type { ProgressDashboardController } from "../dashboard/dashboard_controller";
import type { ActivityColumn } from "../data/columns";
import { GridColumn, ProgressGrid } from "../grid/progress_grid";
import { ActivityThumbnail } from "../marks/activity_thumbnail";
import { RotatedHeaderLabel } from "../marks/rotated_header_label";
import { ApprovalStatusIcon, lookOf } from "../marks/statuses";
import { StudentNameCell } from "../marks/student_name_cell";
import styles from "./activities_grid.module.css";
import { getProgressStatus } from "./progress_status";

type Props = { controller: ProgressDashboardController };

const idOf = ({ activity }: ActivityColumn) => activity.prompt_id;

/** Who has done what, and who needs help. */
export const ActivitiesGrid = observer(function ActivitiesGrid({ controller }: Props) {
  const { students, activities, isLoading } = controller.progress;
  const renderColumn = useCallback(
    (column: ActivityColumn) => <Column column={column} controller={controller} />,
    [controller],
  );
  if (!isLoading && !students.length) {
    return <p className={styles.empty}>{t("progressDashboard:noStudentsActivities")}</p>;
  }
  return (
    <ProgressGrid
      students={students}
      renderStudent={(student) => <StudentHead student={student} controller={controller} />}
      columns={activities}
      idOf={idOf}
      renderColumn={renderColumn}
      isLoading={isLoading}
      emptyText={t("progressDashboard:noActivitiesForFilters")}
    />
  );
});

const StudentHead = observer(function StudentHead({
  student,
  controller,
}: Props & { student: StudentRecord }) {
  const { progress, colorScheme } = controller;
  const { isLoading } = progress;
  const cells = isLoading ? [] : progress.responsesOf(student.person_id);
  const { progressStatusColor, ...status } = getProgressStatus(cells, colorScheme);
  return (
    <span className={styles.student} style={{ borderInlineEndColor: progressStatusColor }}>
      <StudentNameCell student={student} />
      {isLoading ? <Skeleton width={20} /> : cells.length > 0 && <Done {...status} />}
    </span>
  );
});

function Done({ countByApprovalStatus, assignedCount }: Omit<ReturnType<typeof getProgressStatus>, "color">) {
  return (
    <span className={styles.done}>
      {countByApprovalStatus.get(APPROVAL_STATUS.APPROVED)}/{assignedCount}
    </span>
  );
}

/** Draws itself again when its own answers change, not when others come. */
const Column = observer(function Column({ column, controller }: Props & { column: ActivityColumn }) {
  const { activity, cells } = column;
  const { students } = controller.progress;
  return (
    <GridColumn
      head={<ActivityHead column={column} controller={controller} />}
      students={students}
      renderCell={(student) => {
        const response = cells.get(student.person_id);
        return response && <Cell {...{ activity, response, student, controller }} />;
      }}
    />
  );
});

const ActivityHead = observer(function ActivityHead({
  column,
  controller,
}: Props & { column: ActivityColumn }) {
  const { activity, cells } = column;
  const { progress, colorScheme } = controller;
  const shown = progress.students.flatMap(({ person_id }) => cells.get(person_id) ?? []);
  const { progressStatusColor, ...status } = getProgressStatus(shown, colorScheme);
  const { name, publish_date } = activity;
  return (
    <ButtonBase
      instrument="openPromptResponsesModal"
      testId=":open-prompt-response-modal-btn"
      className={styles.activity}
      style={{ borderBottomColor: progressStatusColor }}
      onClick={() => void controller.openResponses(activity.prompt_id)}
    >
      <ActivityThumbnail activity={activity} width={53} height={40} />
      <RotatedHeaderLabel
        primary={name}
        secondary={publish_date && t("dates:shortMonthDayAndYear", { date: publish_date * 1000 })}
      />
      <Done {...status} />
    </ButtonBase>
  );
});

interface CellProps extends Props {
  activity: GridActivity;
  response: ActivityResponse;
  student: StudentRecord;
}

function Cell({ activity, response, student, controller }: CellProps) {
  const { approval_status, item_id, score } = response;
  const { event, label } = lookOf(approval_status);
  const hasScore = score !== undefined && score >= 0 && approval_status !== APPROVAL_STATUS.NOT_STARTED;
  return (
    <ButtonBase
      aria-label={t("progressDashboard:studentActivityResponseLabel", {
        student: student.display_name,
        activity: activity.name,
      })}
      aria-description={t(label)}
      instrument={item_id ? event : false}
      testId=":student-activity-response-btn"
      disabled={!item_id}
      className={styles.response}
      onClick={() => void controller.openItem(item_id!)}
    >
      {approval_status !== undefined && (
        <>
          <ApprovalStatusIcon approvalStatus={approval_status} />
          {hasScore && <span className={styles.score}>{score > 0 ? `${score}★` : "☆"}</span>}
        </>
      )}
    </ButtonBase>
  );
}
