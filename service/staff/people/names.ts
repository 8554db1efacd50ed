/*
 * Searches people by name or telephone and presents each match with their classes, children and
 * roles. The search for support runs the one for staff and only reshapes its result, so both find
 * the same people in the same order. The presentation of a single person is exported, because the
 * look-up by variation id builds on it.
 */
import type { RecordList } from "../../../src/core/records/account";
import type { FoundPerson } from "../../../src/core/records/staff";
import type { Database } from "../../database/database";
import { list } from "../../http/record_list";
import { rolesOf } from "../../people/roles";
import type { PersonRow } from "../../people/rows";
import { MOST_ROWS, patternOf } from "../../schools/tables/table_page";
import type { StaffRequest } from "../rights";

/** By any of their names, or by their telephone. */
export function lookUpNames({ db, parameters }: StaffRequest): RecordList<FoundPerson> {
  // The three names are joined before matching, so a search may run from one into the next. The
  // doubled backslash reaches SQL as a single one, the escape character for the pattern.
  const rows = db.all<PersonRow>(
    `SELECT * FROM person
     WHERE folded(display_name || ' ' || first_name || ' ' || last_name) LIKE @pattern ESCAPE '\\'
       OR mobile_number LIKE @pattern ESCAPE '\\'
     ORDER BY folded(display_name), person_id LIMIT ${MOST_ROWS}`,
    { pattern: patternOf(parameters.text("display_name")) },
  );
  return list(rows.map((row) => presentFound(db, row)));
}

/** Support reads the roles as one text. */
export function lookUpNamesForSupport(request: StaffRequest): RecordList<FoundPerson> {
  // Roles are taken out of the rest, so the reply doesn't carry them twice: ["teacher", "parent"]
  // becomes "teacher, parent", and no roles become an empty text.
  return list(
    lookUpNames(request).objects.map(({ roles = [], ...found }) => ({
      ...found,
      roles_string: roles.join(", "),
    })),
  );
}

export function presentFound(db: Database, row: PersonRow): FoundPerson {
  const { person_id, first_name, last_name, display_name, email, last_seen_country } = row;
  const idsOf = (sql: string) => db.column(sql, { person_id });
  return {
    person_id,
    first_name,
    last_name,
    display_name,
    email: email ?? undefined,
    last_seen_country: last_seen_country ?? undefined,
    access_to_classes_ids: idsOf(
      `SELECT class_id AS id FROM present_member WHERE person_id = @person_id
       UNION SELECT class_id FROM connected_family JOIN present_member ON person_id = child_id
         WHERE parent_id = @person_id`,
    ),
    children_ids: idsOf("SELECT child_id AS id FROM connected_family WHERE parent_id = @person_id"),
    roles: rolesOf(db, person_id),
  };
}
