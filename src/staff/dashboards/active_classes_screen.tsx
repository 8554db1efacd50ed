/*
 * Lists the classes that had items added since a chosen day, a page at a time. The table's loader
 * turns its query and the controller's `startDate` into a request, flattens the reply into rows
 * and may put the page into another order. The date isn't part of the query, so a change of it has
 * to be followed by a reload, as `startFrom` does. Column sort names, `SORTABLE` and the row's
 * fields must share their spelling, since sorting reads the row by that name.
 */
import { observable } from "mobx";
import { observer } from "mobx-react-lite";
import { ADMIN_TABLE_PAGE_SIZE } from "../../console/constants/school_tables";
import { DataTable, type Column } from "../../console/elements/data_table";
import { PagedTable } from "../../console/elements/paged_table";
import { defineScreen } from "../../console/screen";
import { TableScreen } from "../../console/table_screen";
import { get } from "../../core/api/request";
import type { ActiveClassPage, Contact } from "../../core/records/staff";
import { Button } from "../../design/core/button";
import { Link } from "../../design/core/link";
import { KeyboardDatePicker } from "../../design/inputs/date_pickers";
import { compare } from "../frame/compare";
import { LookUp, openLookUp } from "../frame/look_up";
import { StaffPage, staffFrame } from "../frame/staff_page";
import frameStyles from "../frame/staff_page.module.css";
import { Contacts } from "../frame/staff_table";

/**
 * In milliseconds, like `Date.now()`: 604,800,000.
 */
const WEEK_MS = 7 * 24 * 3600 * 1000;

/**
 * One row of the table, flat so that a sort name can be used directly as a key into it.
 */
interface ActiveClass {
  class_id: string;
  class_name: string;
  items_added: number;
  students_length: number;
  access_to_class_length: number;
  teacher_list: readonly Contact[];
}

class ActiveClasses extends TableScreen {
  /**
   * Begins one week before the controller is made. The loader reads it at each load, so it isn't
   * captured when the table is set up.
   */
  @observable accessor startDate = new Date(Date.now() - WEEK_MS);

  readonly table = new PagedTable<ActiveClass>(
    { page: 1, count: ADMIN_TABLE_PAGE_SIZE, sortField: "items_added", sortDirection: "desc" },
    async ({ page, count, sortField, sortDirection }) => {
      // Pages count from 1 but the service takes an offset from 0: with a count of 50, page 1
      // starts at 0 and page 3 at 100.
      const start = (page - 1) * count;
      // `getTime` gives milliseconds and the service is sent whole seconds: 1,700,000,000,999
      // becomes 1,700,000,000.
      const start_date = Math.floor(this.startDate.getTime() / 1000);
      const { top_classes, total } = await get<ActiveClassPage>("/api/admin/dashboard", {
        start_date,
        count,
        start,
      });
      // The `count` of an entry is its number of items, not the page size of the same name, so it
      // is renamed as it is taken out.
      const rows = top_classes.map(({ obj, count: items_added }) => ({
        class_id: obj.class_id,
        class_name: obj.name,
        items_added,
        students_length: obj.num_students,
        access_to_class_length: obj.num_with_access,
        teacher_list: obj.teachers.objects,
      }));
      // The service ranks by posts; within the page one may look at it in another order.
      if (isSortable(sortField)) {
        // An empty or unknown `sortField` doesn't get here, and the rows then keep the order of
        // the reply. The factor of -1 turns the comparison round for "desc".
        const direction = sortDirection === "desc" ? -1 : 1;
        // Sorting in place is fine because `map` has just made this array; the reply itself isn't
        // touched.
        rows.sort((one, other) => direction * compare(one[sortField], other[sortField]));
      }
      return { rows, total };
    },
  );

  startFrom = (date: Date | null): void => {
    // A date picker can report null, for instance for an unfinished date. The last valid day then
    // stays and nothing is loaded.
    if (!date) return;
    // The date has to be set before the reload, because the loader reads `startDate` when it runs
    // and would otherwise ask for the old day.
    this.startDate = date;
    void this.table.reload();
  };
}

/**
 * Fields with a plain order. `class_id` and `teacher_list` are left out, so a query naming them
 * leaves the page unsorted.
 */
const SORTABLE = ["class_name", "items_added", "students_length", "access_to_class_length"] as const;
/**
 * The tuple is widened to strings because its own `includes` would accept only its members. The
 * type guard is what lets the loader index a row by `sortField`.
 */
const isSortable = (field: string): field is (typeof SORTABLE)[number] =>
  (SORTABLE as readonly string[]).includes(field);

const COLUMNS: Column<ActiveClass>[] = [
  {
    title: "Class Name",
    sortField: "class_name",
    draw: ({ class_id, class_name, teacher_list }) => (
      <>
        <Link href={`#/class/${encodeURIComponent(class_id)}`}>
          <span dir="auto">{class_name}</span>
        </Link>
        <Contacts people={teacher_list} />
      </>
    ),
  },
  {
    title: "Items Added",
    sortField: "items_added",
    align: "right",
    draw: ({ items_added }) => items_added,
  },
  {
    title: "Num Students",
    sortField: "students_length",
    align: "right",
    draw: ({ students_length }) => students_length,
  },
  {
    title: "Num Parents",
    sortField: "access_to_class_length",
    align: "right",
    draw: ({ access_to_class_length }) => access_to_class_length,
  },
];

const ActiveClassesScreen = observer(function ActiveClassesScreen({
  controller,
}: {
  controller: ActiveClasses;
}) {
  const { table, startDate } = controller;
  const { sortField, sortDirection } = table.query;
  // Only for the text beside the button: `{"items_added":"desc"}` while sorted, `{}` once the
  // sorting is cleared.
  const sorting = sortField ? { [sortField]: sortDirection } : {};
  return (
    <StaffPage>
      <div className={frameStyles.tools}>
        <LookUp placeholder="email or userid" onLookUp={(typed) => openLookUp("user", typed)} />
        <KeyboardDatePicker
          value={startDate}
          format="DD-MMMM-YYYY"
          disableFuture
          onChange={controller.startFrom}
        />
        <Button variant="outlined" disabled={!sortField} onClick={() => table.sort("")}>
          Clear sorting
        </Button>
        <span>Sorting: {JSON.stringify(sorting)}</span>
      </div>
      <DataTable
        table={table}
        columns={COLUMNS}
        idOf={({ class_id }) => class_id}
        empty={<p>Nothing was posted since this day.</p>}
      />
    </StaffPage>
  );
});

export default defineScreen(ActiveClasses, ActiveClassesScreen, { frame: staffFrame("Active Classes") });
