/*
 * Lists districts for staff, a page at a time, with a filter and a switch for those of high value.
 * The loader turns the table's query and filter into a request and hands back one page of rows
 * with the total. Flipping a switch goes through `mark`, which posts the flag and then puts the
 * district from the reply into its row, so the page needn't be loaded again.
 */
import { observer } from "mobx-react-lite";
import { orTell } from "../../console/alerts/or_tell";
import { ADMIN_TABLE_PAGE_SIZE } from "../../console/constants/school_tables";
import type { Column } from "../../console/elements/data_table";
import { PagedTable } from "../../console/elements/paged_table";
import { defineScreen } from "../../console/screen";
import { TableScreen } from "../../console/table_screen";
import { get, post } from "../../core/api/request";
import type { StaffDistrict, StaffDistrictPage } from "../../core/records/staff";
import { Link } from "../../design/core/link";
import { HighValue } from "../frame/high_value";
import { StaffPage, staffFrame } from "../frame/staff_page";
import { Contacts, Filter, pageParams, StaffTable } from "../frame/staff_table";
import { dateOf } from "../frame/texts";

class Districts extends TableScreen {
  /**
   * Newest districts come first by default. The name "highValue" appears three times, in the list
   * after the loader, in the loader's second argument and in the `Filter` on the screen, and must
   * be the same in each.
   */
  readonly table = new PagedTable<StaffDistrict>(
    {
      page: 1,
      count: ADMIN_TABLE_PAGE_SIZE,
      sortField: "create_date_timestamp",
      sortDirection: "desc",
    },
    async (query, { highValue }) => {
      const { districts, hits_count } = await get<StaffDistrictPage>("/api/admin/districts_dashboard", {
        ...pageParams(query),
        high_value: highValue,
      });
      // The total is taken from `hits_count`, since the length of the rows tells only how many are
      // on this page.
      return { rows: districts.objects, total: hits_count };
    },
    ["highValue"],
  );

  /**
   * The row changes only after the service has answered, and to what it answered. With no reply
   * the row is left alone and keeps its former flag.
   */
  mark = async (row: StaffDistrict, high_value: boolean): Promise<void> => {
    const { district_id } = row;
    const reply = await orTell(
      post<{ district: StaffDistrict }>("/api/admin/util/update_district_high_value", {
        district_id,
        high_value,
      }),
    );
    if (reply) this.table.change(row, reply.district);
  };

  /**
   * Kept on the controller because the switch has to reach `mark`; the arrow functions hold on to
   * `this`. Of these columns, only the create date can be sorted by.
   */
  readonly columns: Column<StaffDistrict>[] = [
    {
      title: "District Name",
      draw: ({ district_id, name, admins }) => (
        <>
          <Link href={`#/district/${encodeURIComponent(district_id)}`}>
            <span dir="auto">{name}</span>
          </Link>
          <Contacts people={admins.objects} />
        </>
      ),
    },
    {
      title: "High Value",
      // `save` returns the promise of `mark`, so the switch has something to wait on until the
      // post is done.
      draw: (row) => (
        <HighValue name={row.name} isOn={row.high_value} save={(isOn) => this.mark(row, isOn)} />
      ),
    },
    {
      title: "Create Date",
      sortField: "create_date_timestamp",
      draw: ({ create_date_timestamp }) => dateOf(create_date_timestamp),
    },
    { title: "Is LTI Enabled", draw: ({ is_lti_enabled }) => (is_lti_enabled ? "Yes" : "No") },
  ];
}

const DistrictsScreen = observer(function DistrictsScreen({ controller }: { controller: Districts }) {
  const { table, columns } = controller;
  return (
    <StaffPage>
      <StaffTable
        table={table}
        columns={columns}
        idOf={({ district_id }) => district_id}
        searches="district name"
      >
        <Filter table={table} name="highValue" label="High Value Only" />
      </StaffTable>
    </StaffPage>
  );
});

export default defineScreen(Districts, DistrictsScreen, { frame: staffFrame("Districts Dashboard") });
