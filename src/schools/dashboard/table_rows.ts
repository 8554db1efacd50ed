/*
 * Maps each table's view to its service path, its usual paging and sorting, and a reader for its
 * reply. The dashboard takes an entry for the view on show and hands it to loadRows, which turns a
 * table query into request parameters and the reply into a page of rows. Views without an entry
 * have no table. The usual values also become the search part of the address when a tab is opened.
 */
import { FIRST_PAGE, STUDENT_LIST_PAGING } from "../../console/constants/school_tables";
import type { TablePage, TableQuery } from "../../console/elements/paged_table";
import { get } from "../../core/api/request";
import type {
  SchoolClassPage,
  SchoolFamilyPage,
  SchoolSkillPage,
  SchoolStudentPage,
  SchoolTeacherPage,
  SchoolTeacherRow,
} from "../../core/records/school_tables";
import type { View } from "./views";

interface TableRows {
  path: `/api/org/${string}`;
  /** How the address stands for a table that nobody has changed. */
  usual: typeof FIRST_PAGE & { sortField: string };
  /** Columns that the service calls otherwise than the address. */
  sortFields?: Partial<Record<string, string>>;
  /**
   * Turns the one switch into the parameter that this service path expects; tables without it send
   * nothing about archived rows.
   */
  archived?: (isShown: boolean) => Record<string, string>;
  /**
   * Brings replies of different shapes into one; total is the service's full count, not the length
   * of the page.
   */
  read(reply: object): { rows: readonly unknown[]; total: number };
}

/**
 * The reply states the password rule once for the school; the reader copies it to each row, so
 * that code given a single row has it.
 */
export interface TeacherRow extends SchoolTeacherRow {
  requireAdminPassword: boolean;
}

/** Where the rows of each table come from. */
export const TABLE_ROWS: Partial<Record<View, TableRows>> = {
  classList: {
    path: "/api/org/class_list",
    usual: { ...FIRST_PAGE, sortField: "class.name" },
    sortFields: {
      "class.name": "class_name_sort",
      "class.grade_level": "grade_level",
      month_items: "approx_28d_items",
      total_items: "approx_num_items",
      "class.num_students": "students_len",
      "class.num_with_access": "access_to_class_len",
      display_name: "class_name_sort",
    },
    // This asks to hide, so showing sends "0". The skills path asks to include, and there showing
    // sends "1".
    archived: (isShown) => ({ hide_archived_classes: isShown ? "0" : "1" }),
    read: ({ classes, class_count }: SchoolClassPage) => ({ rows: classes, total: class_count }),
  },
  teachers: {
    path: "/api/org/teacher_list",
    usual: { ...FIRST_PAGE, sortField: "first_name" },
    read: (reply: SchoolTeacherPage) => ({
      rows: reply.teacher_list.map((row): TeacherRow => ({
        ...row,
        requireAdminPassword: reply.require_admin_password_to_edit_teacher_account,
      })),
      total: reply.total_count,
    }),
  },
  studentList: {
    path: "/api/org/student_list_v2",
    usual: STUDENT_LIST_PAGING,
    sortFields: {
      display_name: "display_name_sort",
      items_this_month: "approx_28d_items",
      parent_visits_this_month: "last_28d_parent_visits_len",
      connected_parents: "parents_len",
    },
    archived: (isShown) => ({ hide_archived_students: isShown ? "0" : "1" }),
    read: ({ students, student_count }: SchoolStudentPage) => ({ rows: students, total: student_count }),
  },
  families: {
    path: "/api/org/family_list",
    usual: { ...FIRST_PAGE, sortField: "first_name" },
    read: ({ families, family_count }: SchoolFamilyPage) => ({ rows: families, total: family_count }),
  },
  skills: {
    path: "/api/org/skills_list",
    usual: { ...FIRST_PAGE, sortField: "name" },
    sortFields: {
      name: "name_sort",
      codeLowered: "code_lowered",
      gradeLevel: "grade_level",
    },
    archived: (isShown) => ({ include_archived_skills: isShown ? "1" : "0" }),
    read: ({ skill_list, total_count }: SchoolSkillPage) => ({
      rows: skill_list.objects,
      total: total_count,
    }),
  },
};

export async function loadRows(
  { path, sortFields = {}, archived, read }: TableRows,
  orgId: string,
  { page, count, sortField, sortDirection, searchTerm, showArchived }: TableQuery,
): Promise<TablePage<unknown>> {
  // Pages count from 1 and start from 0: page 3 with 50 rows a page starts at 100. A sort field
  // without a translation is sent unchanged, and spreading the undefined result of a missing
  // archived adds no parameter.
  const reply = await get<{ max_count: number }>(path, {
    org_id: orgId,
    start: (page - 1) * count,
    count,
    search_term: searchTerm,
    sort_field: sortFields[sortField] ?? sortField,
    reverse: sortDirection === "desc" ? "1" : "0",
    has_max_students_limit: true,
    ...archived?.(Boolean(showArchived)),
  });
  const { rows, total } = read(reply);
  // Paging covers only what the service will list. With a total of 1200 and a max_count of 1000,
  // the table gets 1000 as its total and 200 as unlisted; with a total of 300 it gets 300 and 0.
  const listed = Math.min(total, reply.max_count);
  return { rows, total: listed, unlisted: total - listed };
}
