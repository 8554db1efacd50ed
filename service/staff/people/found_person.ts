import type { Database } from "../../database/database";
import { gone } from "../../http/errors";
import { personByEmail, personRow, type PersonRow } from "../../people/rows";
import type { StaffRequest } from "../rights";

/** Ids are also pasted without their first word. */
export function findPerson(db: Database, typed: string): PersonRow | undefined {
  return personByEmail(db, typed) ?? personRow(db, typed) ?? personRow(db, `person.${typed}`);
}

/** Somebody by whatever was typed: an id or an address. */
export function foundPerson({ db, parameters }: StaffRequest, name: string): PersonRow {
  const typed = parameters.text(name).trim();
  const row = findPerson(db, typed);
  if (!row) throw gone("Nobody was found.", `Kivora knows no account by "${typed}".`);
  return row;
}
