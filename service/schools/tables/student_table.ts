import type { SchoolStudentPage } from "../../../src/core/records/school_tables";
import { presentSchoolStudent, visibleSchool } from "../../classes/students/directory";
import type { ApiRequest } from "../../http/api";
import type { PersonSession } from "../../rights";
import { personRow } from "../../school/presenters";
import { countOf } from "./counts";
import { MOST_ROWS, pageOf, searchPattern } from "./table_page";

/** For administrators, and for teachers who look for students of their school: they see less of each. */
export function studentTable(request: ApiRequest<PersonSession>): SchoolStudentPage {
  const { service, db, parameters } = request;
  const { orgId, isAdministrator } = visibleSchool(request);
  const isSearch = parameters.has("search_term");
  const conditions = [
    "org_id = @orgId",
    ...(parameters.flag("hide_archived_students") ? ["archive_date IS NULL"] : []),
    ...(isSearch ? [IS_FOUND] : []),
  ].join(" AND ");
  const rows = db.all<{ person_id: string }>(
    `SELECT person_id FROM org_student ${isSearch ? "JOIN person USING (person_id)" : ""} WHERE ${conditions}
     ORDER BY org_student.display_name, person_id`,
    { orgId, pattern: searchPattern(request) },
  );
  const page = pageOf(request, rows, {
    approx_28d_items: ({ person_id }) => countOf(service, orgId, "monthItemsOfStudent", person_id),
    last_28d_parent_visits_len: ({ person_id }) => countOf(service, orgId, "monthVisitsOfStudent", person_id),
    parents_len: ({ person_id }) => countOf(service, orgId, "familiesOfStudent", person_id),
  });
  return {
    students: page.map(({ person_id }) => ({
      ...presentSchoolStudent(service, personRow(db, person_id)!, isAdministrator),
      approx_28d_items: countOf(service, orgId, "monthItemsOfStudent", person_id),
      last_28d_parent_visits_len: countOf(service, orgId, "monthVisitsOfStudent", person_id),
      parents_len: countOf(service, orgId, "familiesOfStudent", person_id),
    })),
    student_count: rows.length,
    max_count: MOST_ROWS,
    unknown_student_count: db.count(
      `SELECT count(*) FROM org_student JOIN person USING (person_id)
       WHERE org_id = @orgId AND archive_date IS NULL AND org_person_id IS NULL`,
      { orgId },
    ),
  };
}

const IS_FOUND = `(folded(person.display_name || ' ' || first_name || ' ' || last_name || ' '
    || coalesce(email, '') || ' ' || coalesce(org_person_id, '')) LIKE @pattern ESCAPE '\\'
  OR person_id IN (SELECT owner_id FROM outside_id WHERE outside_id LIKE @pattern ESCAPE '\\'))`;
