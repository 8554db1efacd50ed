/*
 * Describes the skills table of the school dashboard: its columns, texts, row menu and the button
 * that adds a skill. Editing and creating share one dialog, opened by openSkill, and both reload
 * the table after it closes. The sort fields named here are those of the address; the table's
 * entry in TABLE_ROWS turns some of them into the service's names.
 */
import { openManageSkillsModal } from "../../classes";
import type { SkillRecord } from "../../core/records/skill";
import { Button } from "../../design/core/button";
import { AccountSettings } from "../../design/icons/account_settings";
import { Add } from "../../design/icons/add";
import { ClickableTooltip } from "../../design/inputs/clickable_tooltip";
import { HelpLink } from "./help_link";
import styles from "./cells.module.css";
import type { SchoolDashboard } from "./school_dashboard";
import type { TableTab } from "./table_tab";

/**
 * The skill decides the page: with one the dialog starts at "editSkill", without one at
 * "createSkill". It is marked as a school's dialog in both cases.
 */
const openSkill = (dashboard: SchoolDashboard, skill?: SkillRecord): Promise<void> =>
  dashboard.reloadAfter(
    openManageSkillsModal({ startPage: skill ? "editSkill" : "createSkill", skill, isSchools: true }),
  );

/**
 * The text of the tooltip beside a skill's name; it repeats the description that the cell shows
 * under the name.
 */
function About({ name, description }: Pick<SkillRecord, "name" | "description">) {
  return (
    <>
      <strong>{name}:</strong>
      <br />
      {description}
    </>
  );
}

export const skillTab: TableTab<SkillRecord> = {
  idOf: ({ skill_id }) => skill_id,
  nameOf: ({ name }) => name,
  archived: "skills",
  searches: "Skill Name or Quick Code",
  notFound: ["No Skills Found", "Sorry, there are no skills matching your search."],
  emptyPicture: "progress",
  // Each sortField must be a name that the service knows or one that TABLE_ROWS translates:
  // "codeLowered" is sent as "code_lowered", while "subject" has no translation and goes out as it
  // is.
  columns: () => [
    {
      title: "Skill Name",
      width: "35%",
      sortField: "name",
      // Archived skills can stand among the others when they are shown, so the name itself says
      // so. The tooltip is left out when there is no description.
      draw: ({ name, is_archived, description }) => (
        <div className={styles.cell}>
          <span>
            <strong dir="auto">
              {name}
              {is_archived && " (archived)"}
            </strong>{" "}
            {description && (
              <ClickableTooltip tooltipTitle={<About name={name} description={description} />} />
            )}
          </span>
          <span dir="auto" className={styles.details}>
            {description}
          </span>
        </div>
      ),
    },
    { title: "Quick Code", width: "15%", sortField: "codeLowered", draw: ({ code }) => code },
    { title: "Grade Level", sortField: "gradeLevel", draw: ({ grade_level }) => grade_level },
    { title: "Subject", width: "18%", sortField: "subject", draw: ({ subject }) => subject },
    { title: "Category", width: "20%", sortField: "category", draw: ({ category }) => category },
  ],
  menuOf: (skill, dashboard) => [
    {
      title: "Edit Skill",
      icon: <AccountSettings size={20} />,
      onClick() {
        dashboard.track("clicked_edit_skill");
        void openSkill(dashboard, skill);
      },
    },
  ],
  empty: () => (
    <p>
      Schoolwide Skills will appear here. Add school-defined skills or standards for teachers to tag to
      student posts. Skills give your administration and teachers instant insight into student progress
      towards key curriculum objectives. <HelpLink to="addSkillsHelpLink">Watch the video!</HelpLink>
    </p>
  ),
  buttons: (dashboard) => (
    <Button
      variant="contained"
      color="success"
      startIcon={<Add size={20} />}
      onClick={() => {
        dashboard.track("clicked_create_new_skill");
        // Passing no skill is what makes this a creation.
        void openSkill(dashboard);
      }}
    >
      Create New Skill
    </Button>
  ),
};
