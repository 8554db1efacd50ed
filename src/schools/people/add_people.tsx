/*
 * Holds the buttons that add a class, a teacher or a student to a school, and the flows behind
 * them. Those three flows report the click, open a dialog, wait for its result and reload the
 * dashboard's table only if the result is truthy. Adding a class turns into adding a teacher when
 * the school has none. Adding existing teachers is exported as a function too, so that other
 * screens can start it.
 */
import { orTell } from "../../console/alerts/or_tell";
import { orgDataManager } from "../../console/data/org_data_manager";
import { Button } from "../../design/core/button";
import { ask } from "../../design/dialogs/ask";
import type { SchoolDashboard } from "../dashboard/school_dashboard";
import { openAddExistingTeachers, openNewSchoolClass, openNewStudent } from "./dialogs";
import type { ExistingTeachersTab } from "./existing_teachers/existing_teachers";
import { openAddTeacher } from "./new_teacher/dialogs";

/** The buttons above the school's tables that add somebody or something. */

type Props = { dashboard: SchoolDashboard };

async function addTeacher(dashboard: SchoolDashboard): Promise<void> {
  const { orgId } = dashboard;
  dashboard.track("clicked_add_individual_teacher");
  // A falsy result ends the flow, so neither the school's record nor the table is fetched again.
  if (!(await openAddTeacher(orgId).result)) return;
  // It counts the teachers: a school without any can't make classes.
  await Promise.all([orTell(orgDataManager.load(orgId, { fresh: true })), dashboard.reloadTable()]);
}

async function addClass(dashboard: SchoolDashboard): Promise<void> {
  dashboard.track("clicked_add_individual_class");
  // Only an exact 0 leads to the question; a count that is undefined goes straight on to the class
  // dialog.
  if (dashboard.org.teacher_count === 0) {
    const isNext = await ask({
      title: "No Teachers In Your School",
      message: "Please create a teacher before creating a class.",
      ok: "Add Teacher",
      tone: "NEUTRAL",
    });
    // The flow ends after this detour, so the class needs another click. By then the fresh record
    // holds the new count.
    if (isNext) await addTeacher(dashboard);
    return;
  }
  if (await openNewSchoolClass({ orgId: dashboard.orgId }).result) await dashboard.reloadTable();
}

/**
 * Does no tracking itself: the button below and the setup checklist each report an event of their
 * own before calling it.
 */
export const addExistingTeachers = (
  dashboard: SchoolDashboard,
  firstTab: ExistingTeachersTab = "bulkMerge",
): Promise<void> => dashboard.reloadAfter(openAddExistingTeachers({ orgId: dashboard.orgId, firstTab }));

async function addStudent(dashboard: SchoolDashboard): Promise<void> {
  dashboard.track("clicked_add_individual_student");
  if (await openNewStudent({ orgId: dashboard.orgId }).result) await dashboard.reloadTable();
}

export function AddClassButton({ dashboard }: Props) {
  return (
    <Button variant="contained" color="secondary" onClick={() => void addClass(dashboard)}>
      Add Individual Class
    </Button>
  );
}

export function AddTeacherButton({ dashboard }: Props) {
  return (
    <Button variant="contained" color="secondary" onClick={() => void addTeacher(dashboard)}>
      Add Individual Teacher
    </Button>
  );
}

export function AddExistingTeachersButton({ dashboard }: Props) {
  return (
    <Button
      variant="outlined"
      onClick={() => {
        dashboard.track("clicked_add_existing_teacher_accounts");
        void addExistingTeachers(dashboard);
      }}
    >
      Add Existing Teacher Accounts
    </Button>
  );
}

export function AddStudentButton({ dashboard }: Props) {
  return (
    <Button variant="contained" color="secondary" onClick={() => void addStudent(dashboard)}>
      Add Individual Student
    </Button>
  );
}
