/*
 * Fetches the account whose id a parameter holds, and throws gone if there is none, so repairs
 * needn't check.
 */
import { gone } from "../../http/errors";
import { personRow, type PersonRow } from "../../people/rows";
import type { StaffRequest } from "../rights";

/** Whom a repair is about. */
export function requestedPerson({ db, parameters }: StaffRequest, name = "person_id"): PersonRow {
  const row = personRow(db, parameters.text(name));
  if (!row) throw gone("This account no longer exists.");
  return row;
}
