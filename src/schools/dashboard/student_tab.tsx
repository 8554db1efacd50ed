/*
 * Describes the students table of the school dashboard: columns, texts, row menu and the button
 * that adds students. Whether a student counts as archived is worked out for this school alone,
 * and shows in the name, the menu and the event that is tracked. Editing reloads the table after
 * the dialog has closed, while a change of status reloads it only once the service has accepted
 * the change.
 */
import type { SchoolStudentRow } from "../../core/records/school_tables";
import { sortedByName } from "../../core/shared/name_order";
import { getStudentNameString } from "../../core/utils/student_name";
import { AccountSettings } from "../../design/icons/account_settings";
import { Folder } from "../../design/icons/folder";
import { AddStudentButton } from "../people/add_people";
import { openEditStudent } from "../people/dialogs";
import { formatAmount } from "../../strings";
import { HelpLink } from "./help_link";
import { monthRange } from "./month";
import { ClassLinks, PersonCell } from "./person_cell";
import { journalEntries, messagesEntries } from "./row_menu";
import type { SchoolDashboard } from "./school_dashboard";
import { changeStudentStatus } from "./student_status";
import type { TableTab } from "./table_tab";

/**
 * Queued and running merges read the same to the administrator; a student without a merge status
 * gets no note.
 */
const MERGE_NOTES = {
  in_progress: "(Merge in progress...)",
  in_queue: "(Merge in progress...)",
  failed: "(Merge failed.)",
};

/**
 * A student may be active at several schools. With active ids "a" and "b", the dashboard of "a"
 * shows the student as active and that of "c" as archived.
 */
const isActive = ({ student_active_org_ids }: SchoolStudentRow, { orgId }: SchoolDashboard) =>
  student_active_org_ids.includes(orgId);

const openStudent = (dashboard: SchoolDashboard, student: SchoolStudentRow): Promise<void> =>
  dashboard.reloadAfter(openEditStudent({ orgId: dashboard.orgId, student }));

export const studentTab: TableTab<SchoolStudentRow> = {
  idOf: ({ person_id }) => person_id,
  nameOf: getStudentNameString,
  noun: ["student", "students"],
  archived: "students",
  searches: ["Name or ID", "or Email"],
  notFound: ["No Students Found", "Sorry, we could not find any students matching your search."],
  emptyPicture: "student",
  // The columns are built for each call, so monthRange takes the day of that call. It spans 28
  // days with both ends counted, as today minus 27 is the first.
  columns: (dashboard) => [
    {
      title: "Student Name",
      width: "45%",
      sortField: "display_name",
      draw: (student) => (
        <PersonCell
          name={getStudentNameString(student) + (isActive(student, dashboard) ? "" : " (archived)")}
          href={`#/org/${encodeURIComponent(dashboard.orgId)}/student/${encodeURIComponent(student.person_id)}`}
        >
          <ClassLinks classes={sortedByName(student.attends.objects)} />
          {student.merge_status && ` ${MERGE_NOTES[student.merge_status]}`}
        </PersonCell>
      ),
    },
    {
      title: "Posts Added",
      note: monthRange(),
      sortField: "items_this_month",
      align: "right",
      // The sort field is the address's name for this column; TABLE_ROWS sends it as
      // "approx_28d_items", the very field drawn here, so order and figures match.
      draw: ({ approx_28d_items }) => formatAmount(approx_28d_items),
    },
    {
      title: "Family Visits",
      note: monthRange(),
      sortField: "parent_visits_this_month",
      align: "right",
      draw: ({ last_28d_parent_visits_len }) => formatAmount(last_28d_parent_visits_len),
    },
    {
      title: "Connected Family Members",
      sortField: "connected_parents",
      align: "right",
      draw: ({ parents_len }) => parents_len,
    },
  ],
  // The middle entries depend on flags and on the school's messaging, so the menu has two to four
  // entries.
  menuOf(student, dashboard) {
    const { person_id } = student;
    return [
      {
        title: "Edit Student",
        icon: <AccountSettings size={20} />,
        onClick() {
          dashboard.track("clicked_edit_student");
          void openStudent(dashboard, student);
        },
      },
      ...journalEntries(dashboard, "Student", {
        name: student.display_name,
        fullName: getStudentNameString(student),
        params: { student_id: person_id },
      }),
      ...messagesEntries(dashboard, "person", person_id),
      {
        title: isActive(student, dashboard) ? "Archive Student" : "Set Student to Active",
        icon: <Folder size={20} />,
        isDangerAction: true,
        // Title, event and request all read the same row, so the click does what the entry says
        // even if the status has changed elsewhere since the row was loaded. The new status shows
        // after the reload.
        onClick() {
          dashboard.track(
            isActive(student, dashboard) ? "clicked_archive_student" : "clicked_unarchive_student",
          );
          void changeStudentStatus(student, dashboard.orgId, () => void dashboard.reloadTable());
        },
      },
    ];
  },
  buttons: (dashboard) => <AddStudentButton dashboard={dashboard} />,
  empty: ({ org }) => (
    <p>
      Student Accounts will appear here. To add and update students in {org.name}, use the{" "}
      <HelpLink to="bulkUpdateHelpLink">Bulk Edit</HelpLink> tool.
    </p>
  ),
};
