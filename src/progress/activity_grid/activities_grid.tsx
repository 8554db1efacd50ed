import { observer } from "mobx-react-lite";
import { useCallback } from "react";
import { APPROVAL_STATUS } from "../../core/records/enums";
import type { ActivityResponse, GridActivity } from "../../core/records/progress";
import type { StudentRecord } from "../../core/records/school";
import { HELP_CENTER_URLS } from "../../console/constants/links";
import { Avatar } from "../../design/core/avatar";
import { ButtonBase } from "../../design/core/button_base";
import { Link } from "../../design/core/link";
import { Skeleton } from "../../design/core/skeleton";
import { t } from "../../strings";
import { formatDate } from "../../strings/dates";
import type { ProgressDashboardController } from "../dashboard/dashboard_controller";
import type { ActivityColumn } from "../data/columns";
import { HoverCard } from "../grid/hover_card";
import { GridColumn, ProgressGrid } from "../grid/progress_grid";
import { ActivityThumbnail } from "../marks/activity_thumbnail";
import { RotatedHeaderLabel } from "../marks/rotated_header_label";
import { SkillStarAvatar } from "../marks/stars";
import { ApprovalStatusIcon, lookOf } from "../marks/statuses";
import { StudentNameCell } from "../marks/student_name_cell";
import styles from "./activities_grid.module.css";
import { getProgressStatus, type ProgressStatus } from "./progress_status";
import { SummaryCard } from "./summary_card";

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
      emptyText={
        <>
          {t("progressDashboard:noActivitiesForFilters")}{" "}
          <Link href={HELP_CENTER_URLS.useActivities} target="_blank">
            {t("progressDashboard:noActivitiesLearnMore")}
          </Link>
        </>
      }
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
  const status = getProgressStatus(cells, colorScheme);
  const renderCard = () => (
    <SummaryCard
      picture={<Avatar src={student.profile_photo_url} size={60} imageOnly />}
      title={student.display_name}
      date={
        student.last_seen_time
          ? formatDate(student.last_seen_time * 1000, "LL")
          : t("progressDashboard:noLastSeenDate")
      }
      completed={t("progressDashboard:completedActivitiesCount", countsOf(status))}
      status={status}
    />
  );
  return (
    <HoverCard renderCard={cells.length ? renderCard : undefined} side="right" className={styles.whole}>
      <span className={styles.student} style={{ borderInlineEndColor: status.progressStatusColor }}>
        <StudentNameCell student={student} />
        {isLoading ? <Skeleton width={20} /> : cells.length > 0 && <Done status={status} />}
      </span>
    </HoverCard>
  );
});

const countsOf = ({ countByApprovalStatus, assignedCount }: ProgressStatus) => ({
  completedCount: countByApprovalStatus.get(APPROVAL_STATUS.APPROVED)!,
  totalCount: assignedCount,
});

function Done({ status }: { status: ProgressStatus }) {
  const { completedCount, totalCount } = countsOf(status);
  return (
    <span className={styles.done}>
      {completedCount}/{totalCount}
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
  const status = getProgressStatus(shown, colorScheme);
  const { name, publish_date, state } = activity;
  const renderCard = () => (
    <SummaryCard
      picture={<ActivityThumbnail activity={activity} width={80} height={60} />}
      title={name}
      date={publish_date ? formatDate(publish_date * 1000, "LL") : ""}
      completed={t("progressDashboard:completedResponsesCount", countsOf(status))}
      status={status}
      promptState={state}
    />
  );
  return (
    <HoverCard renderCard={renderCard} className={styles.whole}>
      <ButtonBase
        instrument="openPromptResponsesModal"
        testId=":open-prompt-response-modal-btn"
        className={styles.activity}
        style={{ borderBottomColor: status.progressStatusColor }}
        onClick={() => void controller.openResponses(activity.prompt_id)}
      >
        <ActivityThumbnail activity={activity} width={53} height={40} />
        <RotatedHeaderLabel
          primary={name}
          secondary={publish_date && t("dates:shortMonthDayAndYear", { date: publish_date * 1000 })}
        />
        <Done status={status} />
      </ButtonBase>
    </HoverCard>
  );
});

interface CellProps extends Props {
  activity: GridActivity;
  response: ActivityResponse;
  student: StudentRecord;
}

function Cell({ activity, response, student, controller }: CellProps) {
  const { approval_status, item_id, score, skills = [] } = response;
  const { event, label } = lookOf(approval_status);
  const isGiven = approval_status !== undefined;
  const stars = isGiven && approval_status !== APPROVAL_STATUS.NOT_STARTED ? score : undefined;
  const ratingScale = controller.colorScheme.length - 1;
  return (
    <ButtonBase
      aria-label={t("progressDashboard:studentActivityResponseLabel", {
        student: student.display_name,
        activity: activity.name,
      })}
      aria-description={[
        isGiven && t(label),
        Boolean(stars) && t("progressDashboard:skillRating", { score: stars!, ratingScale }),
      ]
        .filter(Boolean)
        .join(", ")}
      instrument={item_id ? event : false}
      testId=":student-activity-response-btn"
      disabled={!item_id}
      className={styles.response}
      onClick={() => void controller.openItem(item_id!)}
    >
      {isGiven && (
        <span title={t(label)} className={styles.mark}>
          <ApprovalStatusIcon approvalStatus={approval_status} includeTitleAccess={false} />
        </span>
      )}
      {stars !== undefined && stars >= 0 && (
        <HoverCard
          renderCard={skills.length ? () => <Scores skills={skills} controller={controller} /> : undefined}
          className={styles.score}
        >
          <span data-stars={stars > 0 ? `${stars}★` : "☆"} />
        </HoverCard>
      )}
    </ButtonBase>
  );
}

/** What the score is made of. A skill without a name is left out until that has come. */
const Scores = observer(function Scores({
  skills,
  controller,
}: Props & { skills: NonNullable<ActivityResponse["skills"]> }) {
  const { progress, colorScheme } = controller;
  const named = skills.flatMap(({ skill_id, score }) => {
    const skill = progress.knownSkills.find(skill_id);
    return skill ? [{ skill, score }] : [];
  });
  return (
    <ul className={styles.scores}>
      {named.map(({ skill, score }) => (
        <li key={skill.id}>
          <SkillStarAvatar score={score} skillsColorSchemeColors={colorScheme} showScore />
          <span dir="auto">{skill.display_name}</span>
        </li>
      ))}
    </ul>
  );
});
