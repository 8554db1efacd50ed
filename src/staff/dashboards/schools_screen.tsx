/*
 * Lists schools for staff with their engagement, size and internal notes, beneath a summary. One
 * reply feeds both: the loader gives its schools to the table as rows and stores everything else
 * in `summary`. Marking a school as high value or editing its notes changes just that row, from
 * the data that comes back, without loading the page again.
 */
import { observableRef } from "mobx";
import { observer } from "mobx-react-lite";
import { orTell } from "../../console/alerts/or_tell";
import { ADMIN_TABLE_PAGE_SIZE } from "../../console/constants/school_tables";
import type { Column } from "../../console/elements/data_table";
import { PagedTable } from "../../console/elements/paged_table";
import { defineScreen } from "../../console/screen";
import { TableScreen } from "../../console/table_screen";
import { get, post } from "../../core/api/request";
import type { StaffSchool, StaffSchoolPage } from "../../core/records/staff";
import { Button } from "../../design/core/button";
import { Checkbox } from "../../design/core/checkbox";
import { Link } from "../../design/core/link";
import { HighValue } from "../frame/high_value";
import { StaffPage, staffFrame } from "../frame/staff_page";
import { Contacts, Filter, pageParams, StaffTable } from "../frame/staff_table";
import { dateOf, percentage } from "../frame/texts";
import { openInternalNotes } from "../../schools";
import styles from "./schools_screen.module.css";

/** Of a note, in the table. */
const MOST_LETTERS = 100;

class Schools extends TableScreen {
  /**
   * The reply without its schools, set by the table's loader. It is undefined until the first load
   * has succeeded.
   */
  @observableRef accessor summary: Omit<StaffSchoolPage, "schools"> | undefined;

  readonly table = new PagedTable<StaffSchool>(
    {
      page: 1,
      count: ADMIN_TABLE_PAGE_SIZE,
      sortField: "approx_percent_engaged_students",
      sortDirection: "desc",
    },
    async (query, { highValue }) => {
      // The staff's choice is to show archived schools, while the service is told to hide them, so
      // the value is turned round: unset or false sends "1", true sends "0". Taking `schools` out
      // first keeps the rows out of the summary.
      const { schools, ...summary } = await get<StaffSchoolPage>("/api/admin/schools_dashboard", {
        ...pageParams(query),
        hide_archived_schools: query.showArchived ? "0" : "1",
        high_value: highValue,
      });
      // Replaced only when a reply has arrived, so the earlier figures stay on screen while
      // another page loads or if loading fails.
      this.summary = summary;
      return { rows: schools, total: summary.hits_count };
    },
    ["highValue"],
  );

  /**
   * Waits for the service and copies its version of the school into the row. Without a reply the
   * row keeps its old flag.
   */
  mark = async (row: StaffSchool, high_value: boolean): Promise<void> => {
    const { org_id } = row;
    const reply = await orTell(
      post<{ org: StaffSchool }>("/api/admin/util/update_org_high_value", { org_id, high_value }),
    );
    if (reply) this.table.change(row, reply.org);
  };

  /**
   * Opens the notes of this school and waits for `result`. A falsy result changes nothing;
   * otherwise the saved data goes into the row, which redraws the excerpt in the table.
   */
  openNotes = async (row: StaffSchool): Promise<void> => {
    const saved = await openInternalNotes({ orgInfo: row }).result;
    if (saved) this.table.change(row, saved);
  };

  /**
   * These belong to the controller because two of them call `mark` and `openNotes` through `this`.
   * The sort names are sent on with the query, as the loader does no sorting of its own.
   */
  readonly columns: Column<StaffSchool>[] = [
    {
      title: "School Name",
      width: "25%",
      draw: ({ org_id, name, admins }) => (
        <>
          <Link href={`#/org/${encodeURIComponent(org_id)}`}>
            <span dir="auto">{name}</span>
          </Link>
          <Contacts people={admins.objects} />
        </>
      ),
    },
    {
      title: "% Engaged Students",
      width: "13%",
      sortField: "approx_percent_engaged_students",
      align: "right",
      // `markOf` returns the name of a class, so the stylesheet must have `good`, `warning` and
      // `danger`. The two counts after the share show how large a school it speaks of: half of 4
      // students and half of 400 look the same without them.
      draw: (row) => (
        <span className={styles[markOf(row.approx_percent_engaged_students)]}>
          {percentage(row.approx_percent_engaged_students)} ({row.approx_engaged_students} /{" "}
          {row.approx_num_students})
        </span>
      ),
    },
    {
      title: "High Value",
      draw: (row) => (
        <HighValue name={row.name} isOn={row.high_value} save={(isOn) => this.mark(row, isOn)} />
      ),
    },
    {
      title: "Total Classes",
      sortField: "approx_total_classes",
      align: "right",
      draw: ({ approx_total_classes }) => approx_total_classes,
    },
    {
      title: "Create Date",
      sortField: "create_date_timestamp",
      draw: ({ create_date_timestamp }) => dateOf(create_date_timestamp),
    },
    {
      title: "Actual Students",
      sortField: "approx_num_students",
      align: "right",
      draw: ({ approx_num_students }) => approx_num_students,
    },
    {
      title: "28d Items",
      sortField: "approx_28d_items",
      align: "right",
      draw: ({ approx_28d_items }) => approx_28d_items,
    },
    {
      title: "# of Parents",
      sortField: "approx_num_parents",
      align: "right",
      draw: ({ approx_num_parents }) => approx_num_parents,
    },
    {
      title: "28d Parent Visits",
      sortField: "approx_28d_parent_visits",
      align: "right",
      draw: ({ approx_28d_parent_visits }) => approx_28d_parent_visits,
    },
    {
      title: "Internal Notes",
      // A note of 100 letters is shown whole; one of 101 is cut to its first 100 and gets "...".
      // Without a note there is a button instead, which opens the same notes. Its label includes
      // the school's name, because the visible word is the same in each such row.
      draw: (row) =>
        row.internal_note ? (
          <Link className={styles.note} onClick={() => void this.openNotes(row)}>
            <span dir="auto">
              {row.internal_note.slice(0, MOST_LETTERS)}
              {row.internal_note.length > MOST_LETTERS && "..."}
            </span>
          </Link>
        ) : (
          <Button
            size="small"
            variant="outlined"
            aria-label={`Notes: ${row.name}`}
            onClick={() => void this.openNotes(row)}
          >
            Notes
          </Button>
        ),
    },
  ];
}

/**
 * Takes a fraction, not a percentage: 0.75 is "good", 0.74 and 0.5 are "warning", 0.49 is
 * "danger". The higher bound has to be tested first, or "good" would never be reached.
 */
function markOf(engagement: number): "good" | "warning" | "danger" {
  if (engagement >= 0.75) return "good";
  return engagement >= 0.5 ? "warning" : "danger";
}

const SchoolsScreen = observer(function SchoolsScreen({ controller }: { controller: Schools }) {
  // No summary is drawn before the first reply. Further down, `showArchived` falls back to false
  // so that the checkbox has a definite state from the start.
  const { table, columns, summary } = controller;
  return (
    <StaffPage>
      {summary && (
        <ul className={styles.summary}>
          <li>% Engaged Schools: {percentage(summary.percent_engaged_schools, 1)}</li>
          <li>Schools with 50-100% Engaged Students ({summary.num_schools_over_fifty_percent_engagement})</li>
          <li>
            Schools with 20-49% Engaged Students ({summary.num_schools_between_49_and_20_percent_engagement})
          </li>
          <li>Schools with 0-20% Engaged Students ({summary.num_schools_under_20_percent_engagement})</li>
          <li>
            Schools with No Roster Import ({summary.num_schools_with_no_roster_import} out of{" "}
            {summary.school_count})
          </li>
        </ul>
      )}
      <StaffTable table={table} columns={columns} idOf={({ org_id }) => org_id} searches="school name or id">
        <Checkbox
          label="Show Archived Schools"
          checked={table.query.showArchived ?? false}
          onChange={(_, isShown) => table.showArchived(isShown)}
        />
        <Filter table={table} name="highValue" label="High Value Only" />
      </StaffTable>
    </StaffPage>
  );
});

export default defineScreen(Schools, SchoolsScreen, { frame: staffFrame("Schools Dashboard") });
