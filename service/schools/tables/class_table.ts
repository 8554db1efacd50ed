/*
 * Answers one page of a school's classes, with their teachers and activity figures. The query
 * loads every class that matches the search, pageOf sorts and cuts that list in memory, and
 * presentRow builds the full record for the rows that remain. The figures come from the counts
 * that countOf keeps per school, both for sorting and for display.
 */
import type { SchoolClassPage, SchoolClassRow } from "../../../src/core/records/school_tables";
import type { ApiRequest } from "../../http/api";
import type { PersonSession } from "../../rights";
import { administeredSchool } from "../../people/administered_school";
import { classSettings, gradeOrder } from "../../people/class_settings";
import { presentTeachers } from "../../people/present_class";
import { list } from "../../http/record_list";
import type { ClassRow } from "../../people/rows";
import type { Service } from "../../service";
import { countAhead, countOf } from "./counts";
import { MOST_ROWS, pageOf, searchPattern } from "./table_page";

export async function classTable(request: ApiRequest<PersonSession>): Promise<SchoolClassPage> {
  const { service, db, parameters } = request;
  const orgId = administeredSchool(request);
  // Fills the kept counts in slices before the synchronous part below. If their time has run out
  // by then, countOf counts again on the spot.
  await countAhead(service, orgId, "OfClass");
  // Without a search term the pattern is "%%", which matches each name. The class_id at the end
  // gives classes of the same name a fixed order between requests.
  const rows = db.all<ClassRow>(
    `SELECT * FROM class WHERE org_id = @orgId AND (archive_date IS NULL OR NOT @hidesArchived)
       AND (folded(class_name) LIKE @pattern ESCAPE '\\'
         OR class_id IN (SELECT owner_id FROM outside_id WHERE outside_id LIKE @pattern ESCAPE '\\'))
     ORDER BY counted(folded(class_name)), class_id`,
    { orgId, hidesArchived: parameters.flag("hide_archived_classes"), pattern: searchPattern(request) },
  );
  // Only the key named by sort_field is used, and it runs for all matching rows, not just the
  // page. Ties keep name order even when reversed: with A 3, B 5 and C 3, the reversed order is B,
  // A, C.
  const page = pageOf(request, rows, {
    grade_level: ({ settings }) => gradeOrder(classSettings(settings).grade_level),
    approx_28d_items: ({ class_id }) => countOf(service, orgId, "monthItemsOfClass", class_id),
    approx_28d_parent_visits: ({ class_id }) => countOf(service, orgId, "monthVisitsOfClass", class_id),
    approx_num_items: ({ class_id }) => countOf(service, orgId, "itemsOfClass", class_id),
    students_len: ({ class_id }) => countOf(service, orgId, "studentsOfClass", class_id),
    access_to_class_len: ({ class_id }) => countOf(service, orgId, "familiesOfClass", class_id),
  });
  // class_count covers all matches. With 60 matches, start 50 and count 25, the page has 10
  // classes and class_count is 60.
  return {
    classes: page.map((row) => presentRow(service, orgId, row)),
    class_count: rows.length,
    max_count: MOST_ROWS,
  };
}

function presentRow(service: Service, orgId: string, row: ClassRow): SchoolClassRow {
  const { class_id, class_name, archive_date } = row;
  const { grade_level, sample_student_enabled } = classSettings(row.settings);
  const teachers = presentTeachers(service, class_id, true);
  // A class missing from a count's result has 0. For has_teachers_not_in_org, a role of any kind
  // at the school makes a teacher belong to it.
  return {
    class: {
      class_id,
      name: class_name,
      org_id: orgId,
      archived: archive_date !== null,
      grade_level,
      sample_student_enabled,
      teachers: list(teachers),
      approx_num_items: countOf(service, orgId, "itemsOfClass", class_id),
      num_students: countOf(service, orgId, "studentsOfClass", class_id),
      num_with_access: countOf(service, orgId, "familiesOfClass", class_id),
      has_teachers_not_in_org: service.db.has(
        `SELECT 1 FROM class_teacher WHERE class_id = @class_id
           AND person_id NOT IN (SELECT person_id FROM person_role WHERE scope_id = @orgId)`,
        { class_id, orgId },
      ),
    },
    month_items: countOf(service, orgId, "monthItemsOfClass", class_id),
    approx_28d_parent_visits: countOf(service, orgId, "monthVisitsOfClass", class_id),
  };
}
