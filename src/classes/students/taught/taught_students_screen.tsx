/*
 * Lists a teacher's students at the school named in the route, page by page and with a search. Two
 * texts are kept apart: `typed` follows the field, while the table's `searchTerm` is what the rows
 * are loaded for. Submitting hands the first to the table, and a reaction brings changes of the
 * second back into the field. The table calls the controller's loader with its query, and the
 * observing component redraws from both.
 */
import { observable, reaction } from "mobx";
import { observer } from "mobx-react-lite";
import { accountSession } from "../../../console/account/account_session";
import { accountStore } from "../../../core/account/account_store";
import { STUDENT_LIST_PAGING } from "../../../console/constants/school_tables";
import { DataTable, type Column } from "../../../console/elements/data_table";
import { PagedTable } from "../../../console/elements/paged_table";
import { defineScreen, ScreenController } from "../../../console/screen";
import { get } from "../../../core/api/request";
import type { TaughtStudents } from "../../../core/records/class_students";
import { Button } from "../../../design/core/button";
import { Form } from "../../../design/core/form";
import { Link } from "../../../design/core/link";
import { TextField } from "../../../design/core/text_field";
import styles from "./taught_students_screen.module.css";

type Student = TaughtStudents["students"][number];

/** Everybody at a school whom the teacher teaches, each with a way to their journal. */
class TaughtStudentsController extends ScreenController {
  @observable accessor typed = this.route.params.searchTerm ?? "";
  readonly table = new PagedTable<Student>({ ...STUDENT_LIST_PAGING, view: "studentList" }, async (query) => {
    // `page` counts from 1, while `start` is an offset: page 3 with a `count` of 50 asks for the
    // rows from 100 on. Only the direction of sorting comes from the query; the field is fixed.
    const { page, count, sortDirection, searchTerm } = query;
    const { students, student_count, max_count } = await get<TaughtStudents>(
      "/api/person/teacher/student_list",
      {
        org_id: this.orgId,
        start: (page - 1) * count,
        count,
        search_term: searchTerm,
        sort_field: "display_name_sort",
        reverse: sortDirection === "desc" ? "1" : "0",
      },
    );
    // A search is one page long.
    const total = searchTerm ? Math.min(students.length, count) : Math.min(student_count, max_count);
    // Pages end at `max_count`, and the rest is reported apart: 1200 students with a maximum of
    // 1000 give a total of 1000 and 200 unlisted.
    return { rows: students, total, unlisted: Math.max(0, student_count - max_count) };
  });

  get orgId(): string {
    return this.route.params.orgId!;
  }

  /**
   * The reaction's disposer goes to `onLeave`, or it would outlive the screen. A reaction doesn't
   * run for the value it starts with, so `typed` keeps the route's term until the table's term
   * changes.
   */
  override start(): void {
    this.onLeave(this.table.start());
    // The way back leads to the search before.
    this.onLeave(
      reaction(
        () => this.table.query.searchTerm,
        (term) => this.type(term ?? ""),
      ),
    );
  }

  type = (text: string): void => {
    this.typed = text;
  };

  search = (): void => {
    // A blank field is submitted only while a search is on, to end it. With neither there is
    // nothing to load.
    if (this.typed.trim() || this.table.query.searchTerm) this.table.search(this.typed);
  };

  clearSearch = (): void => {
    this.type("");
    this.table.search("");
  };
}

const TaughtStudentsScreen = observer(function TaughtStudentsScreen({
  controller,
}: {
  controller: TaughtStudentsController;
}) {
  const { table, typed, orgId } = controller;
  // The term that the rows belong to, not the text being typed, so the link and the empty message
  // don't change with each key.
  const { searchTerm } = table.query;
  const columns: Column<Student>[] = [
    {
      title: "Student Name",
      width: "65%",
      sortField: "display_name",
      // Both ids become parts of a path, where an unencoded slash would start a new part.
      draw: ({ person_id, display_name }) => (
        <Link href={`#/org/${encodeURIComponent(orgId)}/student/${encodeURIComponent(person_id)}`}>
          {display_name}
        </Link>
      ),
    },
    { title: "Posts in Last Month", align: "center", draw: ({ item_count }) => item_count },
  ];
  return (
    <section className={styles.screen}>
      <Form className={styles.search} onSubmit={controller.search}>
        <TextField
          fullWidth
          aria-label="Student ID or Name"
          placeholder="Student ID or Name"
          value={typed}
          onChange={({ target }) => controller.type(target.value)}
        />
        <Button type="submit" variant="contained">
          Search
        </Button>
        {searchTerm && <Link onClick={controller.clearSearch}>Clear Search</Link>}
      </Form>
      <DataTable
        table={table}
        columns={columns}
        idOf={({ person_id }) => person_id}
        noun={["student", "students"]}
        empty={
          <p>
            {searchTerm
              ? `No students found for "${searchTerm}".`
              : "You are currently not teaching any students. Please contact your school administrator to add students to your class."}
          </p>
        }
      />
    </section>
  );
});

export default defineScreen(TaughtStudentsController, TaughtStudentsScreen, {
  frame: ({ orgId }) => {
    const { displayName } = accountStore;
    // When the school isn't in the list, the title simply begins with an empty name.
    const school = accountSession.teachesOrgs.find(({ org_id }) => org_id === orgId);
    const title = `${school?.name ?? ""} - ${displayName}'s Students`;
    return { title, windowTitle: displayName ?? undefined, isWhite: true };
  },
});
