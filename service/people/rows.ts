/*
 * Gives typed access to the rows of people, classes, schools and districts, each looked up by its
 * key. The row types come straight from Tables, so a column changed there changes for the callers
 * here. A lookup that finds nothing gives undefined, which callers have to handle.
 */
import type { Database } from "../database/database";
import type { Tables } from "../database/tables";

export type PersonRow = Tables["person"];

export type ClassRow = Tables["class"];

export type OrgRow = Tables["org"];

export type DistrictRow = Tables["district"];

/** SQL for what strangers may call somebody. Some have only a whole name. */
export const FIRST_NAME =
  "coalesce(nullif(first_name, ''), substr(display_name, 1, instr(display_name || ' ', ' ') - 1))";

/** Also by an id from before two accounts became one. */
export function personRow(db: Database, personId: string): PersonRow | undefined {
  // The second query runs only when the first finds nobody. Its row carries the person_id of the
  // account that remains, so the result may have another ID than the one asked for; go on with the
  // row's own.
  return (
    db.get<PersonRow>("SELECT * FROM person WHERE person_id = @personId", { personId }) ??
    db.get<PersonRow>(
      "SELECT person.* FROM merged_person JOIN person USING (person_id) WHERE former_id = @personId",
      { personId },
    )
  );
}

/** Capitals make no difference. */
export function personByEmail(db: Database, email: string | null | undefined): PersonRow | undefined {
  // In SQL nothing equals null, so a null email doesn't find the people who have none.
  return db.get<PersonRow>("SELECT * FROM person WHERE email = @email", { email });
}

export function classRow(db: Database, classId: string | null | undefined): ClassRow | undefined {
  return db.get<ClassRow>("SELECT * FROM class WHERE class_id = @classId", { classId });
}

export function orgRow(db: Database, orgId: string | null | undefined): OrgRow | undefined {
  return db.get<OrgRow>("SELECT * FROM org WHERE org_id = @orgId", { orgId });
}

export function districtRow(db: Database, districtId: string | null | undefined): DistrictRow | undefined {
  return db.get<DistrictRow>("SELECT * FROM district WHERE district_id = @districtId", { districtId });
}
