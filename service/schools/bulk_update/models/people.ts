import { COMMA, lostLetters, readName, tidyName, wholeName } from "../../../../src/core/shared/names";
import { replaceEmail } from "../../../accounts/email_address";
import { usesGoogle } from "../../../accounts/google_account";
import { checkedEmail } from "../../../accounts/sign_up";
import { replaceWaysIn } from "../../../accounts/ways_in";
import { displayNameAfter } from "../../../classes/students/student_editor";
import { ServiceError } from "../../../http/errors";
import { randomIcon } from "../../../people/icons";
import { isOnlyStudent } from "../../../people/only_student";
import { outsideIds } from "../../../people/roster_ids";
import { personByEmail, personRow, type PersonRow } from "../../../people/rows";
import { mayReplaceAddress } from "../../../people/rights";
import type { Service } from "../../../service";
import type { FileRow } from "../file_row";
import { isMisspelt } from "./misspelt";
import type { SchoolWork } from "./model";

/** What the files of students, teachers and families have in common. */

type PersonCells = Record<"First Name" | "Last Name" | "Email", string>;

type Names = Pick<PersonRow, "first_name" | "last_name" | "display_name">;

export function personCells({ first_name, last_name, display_name, email }: PersonRow): PersonCells {
  return {
    // Some have only a whole name.
    "First Name": first_name || last_name ? first_name : display_name,
    "Last Name": last_name,
    Email: email ?? "",
  };
}

/** The new names, or nothing where they stay. */
export function takeNames({ service }: Pick<SchoolWork, "service">, row: FileRow): Names | undefined {
  const isChanged = [row.take("First Name"), row.take("Last Name")].some((name) => name !== undefined);
  const typed = {
    first_name: tidyName(row.value("First Name")),
    last_name: tidyName(row.value("Last Name")),
  };
  // Lists with one column of names have "Garcia, Ana".
  const isList = !row.before && !typed.last_name && COMMA.test(typed.first_name);
  const names = isList ? readName(typed.first_name) : typed;
  const whole = wholeName(names);
  row.name = row.before
    ? wholeName({ first_name: row.present("First Name"), last_name: row.present("Last Name") })
    : whole;
  const lost = isChanged && lostLetters([whole]);
  if (lost) row.warn("", "Lost letters.", lost);
  if (!names.first_name) {
    const isMissing = !row.before && !row.hasColumn("First Name");
    row.refuse("First Name", isMissing ? "Your file has no column of this name." : "Please enter a name.");
  }
  if (!row.before) return { ...names, display_name: whole };
  if (!isChanged) return undefined;
  const person = personRow(service.db, row.id)!;
  if (isRostered(service, person)) {
    row.refuse("", "This name comes from your school's roster. Please change it in Clever or ClassLink.");
  }
  // Also where the surname comes only now: two children called Ben stay apart in class.
  if (person.display_name === wholeName(person)) return { ...names, display_name: whole };
  // Adults have chosen any other name themselves. That of a child is put right with the register, but a short one is no mistake.
  const isCorrected = isOnlyStudent(service.db, row.id) && isMisspelt(person.display_name, names.first_name);
  return { ...names, display_name: isCorrected ? displayNameAfter(person, names) : person.display_name };
}

/** The new address, empty where it is taken away, or nothing where it stays. */
export function takeEmail(
  { service, adminId }: Pick<SchoolWork, "service" | "adminId">,
  row: FileRow,
  /** Why the address of that person can't be used. Nothing when another row takes it from them. */
  whenTaken: (holderId: string) => string | undefined,
) {
  // Capitals make no difference.
  if (row.value("Email").toLowerCase() === row.before?.Email?.toLowerCase()) return undefined;
  const email = row.take("Email");
  if (email === undefined) return undefined;
  const person = row.before && personRow(service.db, row.id)!;
  if (person && isRostered(service, person)) {
    row.refuse(
      "Email",
      "This address comes from your school's roster. Please change it in Clever or ClassLink.",
    );
  } else if (person && !mayReplaceAddress(service.db, adminId, row.id)) {
    row.refuse("Email", "This account also opens what you don't administer. Its owner changes the address.");
  }
  if (!email) return email;
  const holder = personByEmail(service.db, email);
  const refusal = holder && whenTaken(holder.person_id);
  if (refusal) {
    row.refuse("Email", refusal);
    return undefined;
  }
  if (!holder) {
    try {
      checkedEmail(service, email);
    } catch (error) {
      if (!(error instanceof ServiceError)) throw error;
      row.refuse("Email", error.errorDict.error_message);
    }
  }
  row.claim("Email", email);
  return email;
}

function isRostered({ db }: Pick<Service, "db">, { person_id, account_type }: PersonRow): boolean {
  return account_type !== null || outsideIds(db, person_id, "clever", "classlink").length > 0;
}

/** Changes somebody, or adds them. */
export function savePerson(
  service: Service,
  { id, before }: FileRow,
  changes: Partial<Names> & { org_person_id?: string | null },
  email: string | undefined,
): void {
  const { db, now } = service;
  const values = { person_id: id, ...changes };
  const former = email ? personByEmail(db, email) : undefined;
  if (former && former.person_id !== id) replaceWaysIn(service, former.person_id, { email: null });
  if (!before) {
    db.put("person", { ...values, email: email || null, photo: randomIcon(), create_date: now() });
    return;
  }
  db.change("person", values);
  if (email !== undefined) changeAddress(service, id, email);
}

function changeAddress(service: Service, person_id: string, email: string): void {
  const { db } = service;
  const { email: former, password_hash } = personRow(db, person_id)!;
  if (email.toLowerCase() === former?.toLowerCase()) return;
  // Who has signed in with the former address hears of it there, too.
  if (email && (password_hash || usesGoogle(db, person_id))) replaceEmail(service, person_id, email);
  else replaceWaysIn(service, person_id, { email: email || null });
}
