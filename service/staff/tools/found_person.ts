import { ServiceError } from "../../http/errors";
import type { PersonRow } from "../../people/rows";
import { findPerson } from "../people/user_record";
import type { StaffRequest } from "../rights";
import { typedList } from "./typed_list";

/** Those who have one of the addresses that were typed. */
export function foundByEmail({ db, parameters }: StaffRequest): PersonRow[] {
  return db.all<PersonRow>("SELECT person.* FROM json_each(@emails) JOIN person ON email = value", {
    emails: JSON.stringify(typedList(parameters, "emails")),
  });
}

/** Somebody by whatever was typed: an id or an address. */
export function foundPerson({ db, parameters }: StaffRequest, name: string): PersonRow {
  const typed = parameters.text(name).trim();
  const row = findPerson(db, typed);
  if (!row) throw new ServiceError(404, "Nobody was found.", `Kivora knows no account by "${typed}".`);
  return row;
}
