/*
 * Answers one page of a school's students, with counts of posts, visits and families. A search or
 * a sort by count loads all matching ids and pages them in memory; the plain list by name leaves
 * paging to the database. Both paths give a page of ids and a total, from which the same code
 * builds the records.
 */
import type { SchoolStudentPage } from "../../../src/core/records/school_tables";
import { isOf, presentSchoolStudent, visibleSchool } from "../../classes/students/directory";
import type { ApiRequest } from "../../http/api";
import type { PersonSession } from "../../rights";
import { schoolsOfStudent } from "../../people/rights";
import { personRow } from "../../people/rows";
import { countAhead, countOf } from "./counts";
import { MOST_ROWS, pageOf, placeOf, searchPattern } from "./table_page";

interface Row {
  person_id: string;
}

/** The columns that tell how much of something there is. */
const COUNTS = {
  approx_28d_items: "monthItemsOfStudent",
  last_28d_parent_visits_len: "monthVisitsOfStudent",
  parents_len: "familiesOfStudent",
} as const;

/** For administrators, and for teachers who look for students of their school: they see less of each. */
export async function studentTable(request: ApiRequest<PersonSession>): Promise<SchoolStudentPage> {
  const { service, db, parameters } = request;
  const { orgId, isAdministrator } = visibleSchool(request);
  await countAhead(service, orgId, "OfStudent");
  const isSearch = parameters.has("search_term");
  const values = { orgId, pattern: searchPattern(request) };
  // Shared by the list and count queries, so total and page rest on the same conditions. The join
  // with person is needed only for a search, whose condition reads columns of that table.
  const students = `FROM school_student ${isSearch ? "JOIN person USING (person_id)" : ""}
    WHERE org_id = @orgId ${parameters.flag("hide_archived_students") ? "AND archive_date IS NULL" : ""}
      ${isSearch ? `AND ${IS_FOUND}` : ""}`;
  // Any other sort_field counts as no sort by count, and the list stays in name order.
  const isSortedByCount = Object.hasOwn(COUNTS, parameters.optionalText("sort_field") ?? "");
  let page: Row[];
  let student_count: number;
  if (isSearch || isSortedByCount) {
    // Here display_name needs its table, since a search also joins person, which has a column of
    // that name.
    const rows = db.all<Row>(
      `SELECT person_id ${students} ORDER BY folded(school_student.display_name), person_id`,
      values,
    );
    student_count = rows.length;
    // Turns each entry of COUNTS into a sort key, so sort_field "parents_len" sorts by
    // familiesOfStudent.
    const keys = Object.entries(COUNTS).map(([field, what]) => [
      field,
      ({ person_id }: Row) => countOf(service, orgId, what, person_id),
    ]);
    page = pageOf(request, rows, Object.fromEntries(keys));
  } else {
    // The index has them in this order, however many there are.
    const order = parameters.flag("reverse") ? "DESC" : "ASC";
    // Both columns turn round together, which gives the exact reverse of the forward order, as
    // pageOf does in memory. Start 50 and count 25 give the 51st to 75th student.
    page = db.all<Row>(
      `SELECT person_id ${students} ORDER BY folded(display_name) ${order}, person_id ${order} LIMIT @count OFFSET @start`,
      { ...values, ...placeOf(request) },
    );
    student_count = db.count(`SELECT count(*) ${students}`, values);
  }
  // The fuller view takes both an administrator and a student whose schools include this one.
  // unknown_student_count ignores the search: its query groups by school, so the school's own id
  // is the key.
  return {
    students: page.map(({ person_id }) => ({
      ...presentSchoolStudent(
        service,
        personRow(db, person_id)!,
        isAdministrator && schoolsOfStudent(db, person_id).includes(orgId),
        isOf(orgId),
      ),
      approx_28d_items: countOf(service, orgId, "monthItemsOfStudent", person_id),
      last_28d_parent_visits_len: countOf(service, orgId, "monthVisitsOfStudent", person_id),
      parents_len: countOf(service, orgId, "familiesOfStudent", person_id),
    })),
    student_count,
    max_count: MOST_ROWS,
    unknown_student_count: countOf(service, orgId, "studentsWithoutId", orgId),
  };
}

/**
 * Like the search in the people tables, but it also covers the school's own id for a student, so
 * it needs school_student in the query. Either optional column may be NULL, hence both coalesce
 * calls.
 */
const IS_FOUND = `(folded(person.display_name || ' ' || first_name || ' ' || last_name || ' '
    || coalesce(email, '') || ' ' || coalesce(org_person_id, '')) LIKE @pattern ESCAPE '\\'
  OR person_id IN (SELECT owner_id FROM outside_id WHERE outside_id LIKE @pattern ESCAPE '\\'))`;
