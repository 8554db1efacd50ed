/*
 * Draws the grid of students against skills and ties its parts to the controller. A click on a
 * student opens the report, one on the head of a real skill opens editing, and one on a cell opens
 * the matching feed. Heads, and cells with posts, also get a hover card. Students, columns and the
 * loading state come from controller.progress.
 */
import { observer } from "mobx-react-lite";
import { memo, useState } from "react";
import { HELP_CENTER_URLS } from "../../console/constants/links";
import { NO_SKILL_TAGGED, type SkillProgress } from "../../core/records/progress";
import type { StudentRecord } from "../../core/records/class_info";
import type { SkillRecord } from "../../core/records/skill";
import { Alert } from "../../design/core/alert";
import { ButtonBase } from "../../design/core/button_base";
import { Link } from "../../design/core/link";
import { Snackbar } from "../../design/core/snackbar";
import { t } from "../../strings";
import type { ProgressDashboardController } from "../dashboard/dashboard_controller";
import type { SkillColumn } from "../data/columns";
import { hoverCard } from "../grid/hover_card";
import { ProgressGrid } from "../grid/progress_grid";
import { RotatedHeaderLabel } from "../marks/rotated_header_label";
import { SkillStarAvatar } from "../marks/stars";
import { StudentNameCell } from "../marks/student_name_cell";
import { PostsCard, ScoresCard } from "./cards";
import styles from "./skills_grid.module.css";

type Props = { controller: ProgressDashboardController };

/**
 * Kept outside the component, so the grid receives the same function on each render.
 */
const idOf = ({ skill }: SkillColumn) => skill.id;

/** How often the students show each skill, and how well. */
export const SkillsGrid = observer(function SkillsGrid({ controller }: Props) {
  const { progress } = controller;
  const { students, skills, isLoading } = progress;
  // The initializer of useState runs once, so the grid gets the same renderCell on each render.
  // The function therefore holds the controller of the first render, which has to stay the same
  // while the grid is mounted; column and student come in with each call. A student without an
  // entry for the skill gets no button at all.
  const [renderCell] = useState(() => ({ skill, cells }: SkillColumn, student: StudentRecord) => {
    const cell = cells.get(student.person_id);
    return cell && <Cell cell={cell} skill={skill} student={student} controller={controller} />;
  });
  // Loading is checked too, since an empty list says nothing about the class until it is over.
  // Having students but no skills is a different case, for which the grid receives emptyText.
  if (!isLoading && !students.length) {
    return <p className={styles.empty}>{t("progressDashboard:noStudentsSkills")}</p>;
  }
  // The warning about too many posts waits until loading is over. Whether it shows is kept in
  // progress and not here, so closing it has to go through closeWarning.
  return (
    <>
      <ProgressGrid
        students={students}
        renderStudent={(student) => (
          <ButtonBase
            instrument="openSkillsStudentReport"
            testId=":open-skills-student-report"
            className={styles.student}
            onClick={() => controller.openReport(student)}
          >
            <StudentNameCell student={student} />
          </ButtonBase>
        )}
        columns={skills}
        idOf={idOf}
        renderHead={(column) => <SkillHead column={column} controller={controller} />}
        renderCell={renderCell}
        isLoading={isLoading}
        emptyText={
          <>
            {t("progressDashboard:noSkillsForFilters")}{" "}
            <Link href={HELP_CENTER_URLS.useSkills} target="_blank">
              {t("progressDashboard:noSkillsLearnMore")}
            </Link>
          </>
        }
      />
      <Snackbar open={!isLoading && progress.showsWarning}>
        <Alert severity="warning" variant="filled" onClose={() => progress.closeWarning()}>
          {t("progressDashboard:tooManyPosts")}
        </Alert>
      </Snackbar>
    </>
  );
});

/**
 * The head for untagged posts is a plain span with a card but no click, because no real skill
 * stands behind it that could be edited.
 */
const SkillHead = observer(function SkillHead({ column, controller }: Props & { column: SkillColumn }) {
  const { skill } = column;
  // Given as a function, so the card's element is created only when hoverCard calls it. The result
  // is a set of props, spread onto whichever element is returned below.
  const card = hoverCard(() => <ScoresCard column={column} colors={controller.colorScheme} />);
  if (skill.id === NO_SKILL_TAGGED) {
    return (
      <span className={styles.skill} {...card}>
        <RotatedHeaderLabel primary={t("progressDashboard:noSkill")} />
      </span>
    );
  }
  // A skill with name and code shows the code as the second line. Without a name the code moves up
  // to the first, and secondary stays empty so that it does not appear twice.
  return (
    <ButtonBase
      testId=":open-edit-skill-modal"
      className={styles.skill}
      onClick={() => void controller.editSkill(skill)}
      {...card}
    >
      {/* Some have only a code. */}
      <RotatedHeaderLabel primary={skill.name || skill.code} secondary={skill.name && skill.code} />
    </ButtonBase>
  );
});

interface CellProps extends Props {
  cell: SkillProgress;
  skill: SkillRecord;
  student: StudentRecord;
}

/**
 * memo can skip a cell because renderCell passes the records and the controller on as they are;
 * wrapping one in a new object would redraw the cell each time.
 */
const Cell = memo(function Cell({ cell, skill, student, controller }: CellProps) {
  // Without item_summaries the cell just has no hover card; whether it can be clicked depends on
  // count alone.
  const { count, score, item_summaries: posts = [] } = cell;
  const { colorScheme } = controller;
  const isUntagged = skill.id === NO_SKILL_TAGGED;
  const names = { student: student.display_name, skill: skill.display_name };
  // Names the student and the skill for screen readers, since the visible content is at most a
  // star and a number and tells nothing of row or column.
  const way = isUntagged
    ? t("progressDashboard:goToStudentNoSkillFeed", names)
    : t("progressDashboard:goToStudentSkillFeed", names);
  // A count of 0 disables the button. Untagged cells show the number alone, as there is no skill
  // to rate.
  return (
    <button
      type="button"
      aria-label={`${way}: ${count}`}
      data-testid=":go-to-skills-feed"
      disabled={!count}
      className={styles.cell}
      onClick={() => controller.openSkillFeed(cell)}
      {...(posts.length > 0 &&
        hoverCard(() => <PostsCard posts={posts} student={student} skill={skill} colors={colorScheme} />))}
    >
      {!isUntagged && <SkillStarAvatar score={score} skillsColorSchemeColors={colorScheme} />}
      {count}
    </button>
  );
});
