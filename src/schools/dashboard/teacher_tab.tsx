/*
 * Describes the teachers table for the shared table view: columns, row menu, buttons, search words
 * and empty state. A click on the name and the menu's edit entry both go through openTeacher,
 * which opens the account settings and reloads the table if the modal ends with a truthy result.
 * The callbacks are handed the dashboard, so the description keeps no state of its own.
 */
import { openAccountSettingsModal } from "../../accounts";
import { sortedByName } from "../../core/shared/name_order";
import { Chip } from "../../design/core/chip";
import { AccountSettings } from "../../design/icons/account_settings";
import { Star } from "../../design/icons/star";
import { dayjs } from "../../strings";
import { AddExistingTeachersButton, AddTeacherButton } from "../people/add_people";
import { HelpLink } from "./help_link";
import { ClassLinks, PersonCell, accountName } from "./person_cell";
import { messagesEntries } from "./row_menu";
import type { SchoolDashboard } from "./school_dashboard";
import type { TeacherRow } from "./table_rows";
import type { TableTab } from "./table_tab";

/**
 * requireAdminPassword is split off the row because the modal takes it beside teacherObj, not
 * inside it.
 */
async function openTeacher(
  dashboard: SchoolDashboard,
  { requireAdminPassword, ...teacherObj }: TeacherRow,
): Promise<void> {
  const inputs = { menuType: "adminEditingTeacherSettings", teacherObj, requireAdminPassword } as const;
  // A falsy result leaves the rows as they are and spares a reload.
  if (await openAccountSettingsModal(inputs).result) await dashboard.reloadTable();
}

export const teacherTab: TableTab<TeacherRow> = {
  idOf: ({ teacher_info }) => teacher_info.person_id,
  nameOf: ({ teacher_info }) => accountName(teacher_info),
  searches: ["Name or Email", ""],
  notFound: ["No Teachers Found", "Sorry, we could not find any teachers matching your search."],
  emptyPicture: "teacher",
  columns: (dashboard) => [
    {
      title: "Teacher Name",
      width: "50%",
      sortField: "first_name",
      draw(row) {
        const { readable_community_status, teaches } = row.teacher_info;
        // A teacher may also have classes in other orgs; those are left out here. Without teaches
        // the list is empty, and the cell says so in words.
        const classes = teaches?.objects.filter(({ org_id }) => org_id === dashboard.orgId) ?? [];
        return (
          <PersonCell name={accountName(row.teacher_info)} onClick={() => void openTeacher(dashboard, row)}>
            {readable_community_status && (
              <Chip size="small" icon={<Star size={16} />} label={readable_community_status} />
            )}
            {classes.length ? <ClassLinks classes={sortedByName(classes)} /> : "Not teaching any classes"}
          </PersonCell>
        );
      },
    },
    {
      title: "Last Sign In Date",
      sortField: "last_seen_time",
      // The time is in seconds, as dayjs.unix expects. A missing time and 0 both read as "Never".
      draw: ({ teacher_info: { last_seen_time } }) =>
        last_seen_time ? dayjs.unix(last_seen_time).fromNow() : "Never",
    },
  ],
  menuOf: (row, dashboard) => [
    {
      title: "Edit Teacher",
      icon: <AccountSettings size={20} />,
      onClick() {
        // The click on the name opens the same settings without sending this event here.
        dashboard.track("clicked_edit_teacher");
        void openTeacher(dashboard, row);
      },
    },
    ...messagesEntries(dashboard, "person", row.teacher_info.person_id),
  ],
  buttons: (dashboard) => (
    <>
      <AddTeacherButton dashboard={dashboard} />
      <AddExistingTeachersButton dashboard={dashboard} />
    </>
  ),
  // Shown while no search is applied; with one, the view uses notFound instead.
  empty: ({ org }) => (
    <>
      <p>
        Teacher Accounts and Teacher Stats will appear here. To add and update teachers in {org.name}, use the{" "}
        <HelpLink to="bulkUpdateHelpLink">Bulk Edit</HelpLink> tool.
      </p>
      <p>
        If teachers already have Kivora accounts, you can{" "}
        <HelpLink to="addExistingTeachersLink">Add Existing Teacher Accounts</HelpLink> to move them to{" "}
        {org.name}.
      </p>
    </>
  ),
};
