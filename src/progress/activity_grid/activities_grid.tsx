/*
 * Draws the activities of a class as a grid with students as rows and activities as columns, each
 * cell being one student's response. The data comes from the controller's progress; both kinds of
 * heads pass their responses to getProgressStatus and use the result for the border colour, the
 * fraction and the hover card. Presses go back to the controller, which opens the report, the
 * responses or the single post. Heads and score cards are observers, whereas a cell is only
 * memoized and depends on its props.
 */
import { observer } from "mobx-react-lite";
import { memo, useState } from "react";
import { HELP_CENTER_URLS } from "../../console/constants/links";
import { APPROVAL_STATUS } from "../../core/records/enums";
import type { ActivityResponse } from "../../core/records/progress";
import type { StudentRecord } from "../../core/records/class_info";
import { Avatar } from "../../design/core/avatar";
import { ButtonBase } from "../../design/core/button_base";
import { Link } from "../../design/core/link";
import { Skeleton } from "../../design/core/skeleton";
import { t } from "../../strings";
import { formatDate } from "../../strings/dates";
import type { ProgressDashboardController } from "../dashboard/dashboard_controller";
import type { ActivityColumn } from "../data/columns";
import { hoverCard } from "../grid/hover_card";
import { ProgressGrid } from "../grid/progress_grid";
import { ActivityThumbnail } from "../marks/activity_thumbnail";
import { RotatedHeaderLabel } from "../marks/rotated_header_label";
import { SkillStarAvatar } from "../marks/stars";
import { ApprovalStatusIcon } from "../marks/statuses";
import { StudentNameCell } from "../marks/student_name_cell";
import styles from "./activities_grid.module.css";
import { getProgressStatus, type ProgressStatus } from "./progress_status";
import { SummaryCard } from "./summary_card";

type Props = { controller: ProgressDashboardController };

/**
 * Kept outside the component, so the grid receives the same function at every render.
 */
const idOf = ({ activity }: ActivityColumn) => activity.prompt_id;

/** Who has done what, and who needs help. */
export const ActivitiesGrid = observer(function ActivitiesGrid({ controller }: Props) {
  const { students, activities, isLoading } = controller.progress;
  // Made once and held in state, so that its identity stays the same from render to render. It
  // therefore keeps the controller of the first render. A student without a response in the column
  // gets no button at all.
  const [renderCell] = useState(() => (column: ActivityColumn, student: StudentRecord) => {
    const response = column.cells.get(student.person_id);
    return (
      response && (
        <Cell response={response} student={student} controller={controller} activity={column.activity.name} />
      )
    );
  });
  // An empty list means "no students" only after loading; without the first check the message
  // could show while they are still on their way.
  if (!isLoading && !students.length) {
    return <p className={styles.empty}>{t("progressDashboard:noStudentsActivities")}</p>;
  }
  return (
    <ProgressGrid
      students={students}
      renderStudent={(student) => <StudentHead student={student} controller={controller} />}
      columns={activities}
      idOf={idOf}
      renderHead={(column) => <ActivityHead column={column} controller={controller} />}
      renderCell={renderCell}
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
  // While loading, the list is left empty on purpose. The status then computes 0/0, which is NaN
  // and matches no grade, so the border gets no colour, and neither the fraction nor the hover
  // card appears.
  const cells = isLoading ? [] : progress.responsesOf(student.person_id);
  const status = getProgressStatus(cells, colorScheme);
  // The time is multiplied by 1000 for the date format. A missing time, or zero, gives the text
  // for no date instead.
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
  // Spreading false adds no props, so a student without responses still has a button for the
  // report, but no card.
  return (
    <ButtonBase
      instrument="openStudentReport"
      testId=":open-student-report-btn"
      className={styles.student}
      style={{ borderInlineEndColor: status.progressStatusColor }}
      onClick={() => controller.openReport(student)}
      {...(cells.length > 0 && hoverCard(renderCard, "right"))}
    >
      <StudentNameCell student={student} />
      {isLoading ? <Skeleton width={20} /> : cells.length > 0 && <Done status={status} />}
    </ButtonBase>
  );
});

/**
 * The approved count can be read without a check because getProgressStatus starts every key of
 * STATUSES at zero. With 4 responses of which 3 are approved, this gives 3 and 4, for the card's
 * text as well as for "3/4".
 */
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

/**
 * Unlike a student's head, it shows its fraction and card even with no responses, as "0/0".
 */
const ActivityHead = observer(function ActivityHead({
  column,
  controller,
}: Props & { column: ActivityColumn }) {
  const { activity, cells } = column;
  const { progress, colorScheme } = controller;
  // Goes through the students in the grid rather than through the cells, so a response of somebody
  // who isn't listed doesn't count. Students without a response drop out too: with 3 students and
  // 2 responses the total is 2, not 3.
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
      state={state}
    />
  );
  return (
    <ButtonBase
      instrument="openPromptResponsesModal"
      testId=":open-prompt-response-modal-btn"
      className={styles.activity}
      style={{ borderBottomColor: status.progressStatusColor }}
      onClick={() => void controller.openResponses(activity.prompt_id)}
      {...hoverCard(renderCard)}
    >
      <ActivityThumbnail activity={activity} width={53} height={40} />
      <RotatedHeaderLabel
        primary={name}
        secondary={publish_date && t("dates:shortMonthDayAndYear", { date: publish_date * 1000 })}
      />
      <Done status={status} />
    </ButtonBase>
  );
});

interface CellProps extends Props {
  response: ActivityResponse;
  student: StudentRecord;
  /**
   * Just the activity's name, for the spoken label.
   */
  activity: string;
}

/** A plain button without a state of its own: there are thousands of them. */
const Cell = memo(function Cell({ response, student, activity, controller }: CellProps) {
  const { approval_status, item_id, score, skills = [] } = response;
  // Only undefined means that no status was given; null passes as a status and gets an icon and a
  // title.
  const isGiven = approval_status !== undefined;
  // A score counts only once the response has been started. Otherwise this is undefined: no star
  // is drawn, and the description leaves out the rating. A score of 3 shows "3★" and a score of 0
  // the hollow star, though the title names no rating for 0.
  const stars = isGiven && approval_status !== APPROVAL_STATUS.NOT_STARTED ? score : undefined;
  // Without an item there is no post to open, so the button is disabled; openResponse checks the
  // same again.
  return (
    <button
      type="button"
      aria-label={t("progressDashboard:studentActivityResponseLabel", {
        student: student.display_name,
        activity,
      })}
      title={isGiven ? controller.describe(approval_status, stars) : undefined}
      data-testid=":student-activity-response-btn"
      disabled={!item_id}
      className={styles.response}
      onClick={() => controller.openResponse(response)}
    >
      {isGiven && <ApprovalStatusIcon approvalStatus={approval_status} includeTitleAccess={false} />}
      {stars !== undefined && stars >= 0 && (
        <span
          data-stars={stars > 0 ? `${stars}★` : "☆"}
          className={styles.score}
          {...(skills.length > 0 && hoverCard(() => <Scores skills={skills} controller={controller} />))}
        />
      )}
    </button>
  );
});

/** What the score is made of. A skill without a name is left out until that has come. */
const Scores = observer(function Scores({
  skills,
  controller,
}: Props & { skills: NonNullable<ActivityResponse["skills"]> }) {
  const { progress, colorScheme } = controller;
  // Filters and pairs in one pass: an unknown skill yields an empty array, which vanishes. Of 3
  // skills with 2 known, 2 rows remain.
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
