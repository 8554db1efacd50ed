/*
 * Reads from the database what a request for made-up work refers to: the class, its people, and
 * the skills and folders asked for. `testClass` comes first, as the others take the row it
 * returns. A missing class or teacher throws, while unusable skill or folder ids just drop out of
 * the result.
 */
import { gone, overtaken } from "../../http/errors";
import { classRow, type ClassRow } from "../../people/rows";
import type { StaffRequest } from "../rights";
import { typedList } from "../tools/typed_list";

export function testClass({ db, parameters }: StaffRequest): ClassRow {
  const row = classRow(db, parameters.text("class_id").trim());
  if (!row) throw gone("There is no class with this id.");
  return row;
}

/** In whose name activities are assigned. */
export function firstTeacher({ db }: StaffRequest, { class_id, class_name }: ClassRow): string {
  // Sorted by `join_date`, so the teacher who joined earliest is the one.
  const teacher = db.get<{ person_id: string }>(
    `SELECT person_id FROM class_teacher WHERE class_id = @class_id
     ORDER BY join_date`,
    { class_id },
  );
  if (!teacher) throw overtaken(`${class_name} has no teacher.`, "Somebody has to assign activities.");
  return teacher.person_id;
}

export function studentsOf(
  { db }: StaffRequest,
  { class_id }: ClassRow,
): { person_id: string; name: string }[] {
  return db.all(
    `SELECT person_id, display_name AS name FROM class_student JOIN person USING (person_id)
     WHERE class_id = @class_id ORDER BY name`,
    { class_id },
  );
}

/** Those of the request that the class can use: its school's and its teachers' own. */
export function skillsIn(
  request: StaffRequest,
  { class_id, org_id }: ClassRow,
): { skill_id: string; name: string }[] {
  // The ids travel as one JSON parameter, which `json_each` turns into rows; the join drops those
  // that no skill has. An empty list gives no rows. `trim` removes the blank that an empty code
  // would leave before the name.
  return request.db.all(
    `SELECT skill_id, trim(code || ' ' || name) AS name FROM json_each(@ids) JOIN skill ON skill_id = value
     WHERE NOT is_archived AND (org_id = @org_id OR person_id IN (
       SELECT person_id FROM class_teacher WHERE class_id = @class_id))`,
    { class_id, org_id, ids: JSON.stringify(typedList(request.parameters, "skill_ids")) },
  );
}

export function foldersIn(request: StaffRequest, { class_id }: ClassRow): { tag_id: string; name: string }[] {
  // The class is part of the condition, so a folder of another class is left out even if its id is
  // given.
  return request.db.all(
    `SELECT tag_id, tag_name AS name FROM json_each(@ids) JOIN class_tag ON tag_id = value
     WHERE class_id = @class_id`,
    { class_id, ids: JSON.stringify(typedList(request.parameters, "tag_ids")) },
  );
}
