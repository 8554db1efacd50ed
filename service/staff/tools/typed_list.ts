import type { Parameters } from "../../http/parameters";
import type { PersonRow } from "../../people/rows";
import type { StaffRequest } from "../rights";

/** What somebody typed line by line, each entry once. Pages join them with two tabs, line breaks or commas. */
export function typedList(parameters: Parameters, name: string): string[] {
  const entries = (parameters.optionalText(name) ?? "").split(/\t\t|\r?\n|,/);
  return [...new Set(entries.map((entry) => entry.trim()).filter(Boolean))];
}

/** Those who have one of the addresses that were typed. */
export function foundByEmail({ db, parameters }: StaffRequest): PersonRow[] {
  return db.all<PersonRow>("SELECT person.* FROM json_each(@emails) JOIN person ON email = value", {
    emails: JSON.stringify(typedList(parameters, "emails")),
  });
}
