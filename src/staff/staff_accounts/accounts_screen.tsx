/*
 * Lists staff accounts page by page, sorted by email at first, with a search by email prefix. The
 * table turns its query into request parameters, and each row links to the page where that
 * account's rights are changed. Nothing is edited here.
 */
import { observer } from "mobx-react-lite";
import { ADMIN_TABLE_PAGE_SIZE } from "../../console/constants/school_tables";
import type { Column } from "../../console/elements/data_table";
import { PagedTable } from "../../console/elements/paged_table";
import { defineScreen } from "../../console/screen";
import { TableScreen } from "../../console/table_screen";
import { get } from "../../core/api/request";
import { buildSettings } from "../../core/build_settings";
import type { StaffAccount, StaffAccountPage } from "../../core/records/staff_accounts";
import { Checkbox } from "../../design/core/checkbox";
import { Link } from "../../design/core/link";
import { StaffPage, staffFrame } from "../frame/staff_page";
import { pageParams, StaffTable } from "../frame/staff_table";

/**
 * The setting lists domains separated by spaces, and the first serves as the example: "a.test
 * b.test" gives "a.test".
 */
const DOMAIN = buildSettings.staffEmailDomains.split(" ")[0];

class StaffAccounts extends TableScreen {
  readonly table = new PagedTable<StaffAccount>(
    { page: 1, count: ADMIN_TABLE_PAGE_SIZE, sortField: "email", sortDirection: "asc" },
    async (query) => {
      // StaffAccountPage is here the type of one page of the list, not the controller of the same
      // name. The total comes from the service because the list holds only the rows of this page.
      const { users } = await get<StaffAccountPage>("/api/admin/admins_config", pageParams(query));
      return { rows: users.list, total: users.total_count };
    },
  );
}

/**
 * Only the email column names a sort field. The three rights share one drawing function and differ
 * in title and property.
 */
const COLUMNS: Column<StaffAccount>[] = [
  {
    title: "User Email",
    sortField: "email",
    draw: ({ email }) => <Link href={`#/admin/admins_config/${encodeURIComponent(email)}`}>{email}</Link>,
  },
  ...(
    [
      ["Admin", "admin"],
      ["Super User", "superuser"],
      ["Admin Manager", "admin_manager"],
    ] as const
  ).map(([title, right]) => ({
    title,
    draw: (account: StaffAccount) => (
      <Checkbox disabled aria-label={`${title}: ${account.email}`} checked={account[right]} />
    ),
  })),
];

const StaffAccountsScreen = observer(function StaffAccountsScreen({
  controller: { table },
}: {
  controller: StaffAccounts;
}) {
  // Decides about the empty message as well: without a term, an empty table doesn't claim that a
  // search failed.
  const { searchTerm } = table.query;
  return (
    <StaffPage>
      <h1>Admins Configuration</h1>
      <p>
        Enter an email prefix below to search for existing admins. To make somebody a new admin, enter the
        exact email of their account, which must be on the domain {DOMAIN}.
      </p>
      <StaffTable
        table={table}
        columns={COLUMNS}
        idOf={({ email }) => email}
        searches={`name@${DOMAIN}`}
        button="Search for prefix/exact email"
        empty={
          searchTerm && (
            <p>
              No results were found for prefix <code>{searchTerm}</code>
            </p>
          )
        }
      />
    </StaffPage>
  );
});

export default defineScreen(StaffAccounts, StaffAccountsScreen, {
  frame: staffFrame("Admins Configuration"),
});
