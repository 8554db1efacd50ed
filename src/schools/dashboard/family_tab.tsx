/*
 * Describes the families table of the school dashboard: its one column, its search texts, its row
 * menu and what stands in an empty table. A click on a name and the edit entry of the menu both go
 * through openFamily, so the rows reload once that dialog has closed.
 */
import { openAccountSettingsModal } from "../../accounts";
import type { SchoolFamilyMember } from "../../core/records/account_settings";
import { Link } from "../../design/core/link";
import { AccountSettings } from "../../design/icons/account_settings";
import { HelpLink } from "./help_link";
import { PersonCell, accountName } from "./person_cell";
import { messagesEntries } from "./row_menu";
import type { SchoolDashboard } from "./school_dashboard";
import type { TableTab } from "./table_tab";

/**
 * The reload follows every closing of the dialog, whether or not anything was saved, but is left
 * out when the dashboard has been left meanwhile.
 */
const openFamily = (dashboard: SchoolDashboard, familyObj: SchoolFamilyMember): Promise<void> =>
  dashboard.reloadAfter(openAccountSettingsModal({ menuType: "adminEditingFamilySettings", familyObj }));

export const familyTab: TableTab<SchoolFamilyMember> = {
  idOf: ({ family_info }) => family_info.person_id,
  nameOf: ({ family_info }) => accountName(family_info),
  searches: "Name or Email",
  notFound: ["No Family Found", "Sorry, we could not find any family matching your search."],
  emptyPicture: "families",
  columns: (dashboard) => [
    {
      title: "Family Member Name",
      sortField: "first_name",
      // The name opens the settings dialog, while each child links to a student page. The comma
      // stands before every child but the first, so two children read "Ana, Ben"; a family without
      // children shows the name alone.
      draw: (row) => (
        <PersonCell name={accountName(row.family_info)} onClick={() => void openFamily(dashboard, row)}>
          {row.family_info.children?.objects.map((child, place) => (
            <span key={child.person_id}>
              {place > 0 && ", "}
              <Link
                href={`#/org/${encodeURIComponent(dashboard.orgId)}/student/${encodeURIComponent(child.person_id)}`}
              >
                {accountName(child)}
              </Link>
            </span>
          ))}
        </PersonCell>
      ),
    },
  ],
  // The messages entry comes as a list that may be empty, so the menu can consist of the edit
  // entry alone.
  menuOf: (row, dashboard) => [
    {
      title: "Edit Family Member",
      icon: <AccountSettings size={20} />,
      onClick() {
        dashboard.track("clicked_edit_family_member");
        void openFamily(dashboard, row);
      },
    },
    ...messagesEntries(dashboard, "person", row.family_info.person_id),
  ],
  empty: () => (
    <p>
      Family connections will appear here. Learn how to connect families to student journals{" "}
      <HelpLink to="connectFamiliesHelpLink">here</HelpLink> and help families connect to their student
      learning!
    </p>
  ),
};
