/*
 * Finds the account for each teacher and student of a roster file and notes in the dry-run report
 * what is wrong or surprising about them. matchTeacher and matchStudent return the ID to go on
 * with, a new one for somebody unknown, and checkAccount then judges sign-in from the account it
 * is handed. Nothing here changes the database; the report is the one thing written to. Entries in
 * `errors` keep uploadRoster from importing, while `warnings` are just told.
 */
import type { RosterDryRunReport, RosterErrors } from "../../../src/core/records/school_imports";
import { newId } from "../../ids";
import { wholeName } from "../../../src/core/shared/names";
import { folded } from "../../../src/core/shared/search_text";
import { rolesOf } from "../../people/roles";
import { personByEmail, type PersonRow } from "../../people/rows";
import { isUntouchedStudent } from "../../people/untouched_account";
import type { Service } from "../../service";
import { mayBeListed, runsSchool, standingOf, type schoolOf } from "../people/transfers";
import { IS_UNKNOWN } from "../district/unknown_students";
import { hasLostZeros, studentsCalled, studentWithNumber } from "../known_students";
import type { FileStudent, FileTeacher } from "./roster_file";
import { passwordFault } from "./roster_passwords";

type School = ReturnType<typeof schoolOf>;

/** Kinds of errors that list addresses, ids or classes. */
type Listed = {
  /**
   * Keeps the kinds whose value is a list of strings. `-?` and NonNullable take away the optional
   * part, or else undefined would slip into the union.
   */
  [Kind in keyof RosterErrors]-?: NonNullable<RosterErrors[Kind]> extends string[] ? Kind : never;
}[keyof RosterErrors];

/**
 * A list is made with its first entry, so a kind without errors has no key at all. uploadRoster
 * relies on that when it counts the keys of `errors`.
 */
export function note({ errors }: Pick<RosterDryRunReport, "errors">, kind: Listed, subject: string): void {
  (errors[kind] ??= []).push(subject);
}

export interface Matched {
  personId: string;
  /** Nothing for somebody new. */
  known?: PersonRow;
}

/** The teacher's account, and whether it comes to the school with all that is in it. */
export function matchTeacher(
  { db }: Service,
  school: School,
  { email }: FileTeacher,
  report: RosterDryRunReport,
): Matched & { joins?: boolean; bringsClasses?: boolean } {
  const known = personByEmail(db, email);
  if (!known) {
    if (isForeign(school, email)) note(report, "teacher_emails_with_invalid_domains", email);
    return { personId: newId("person") };
  }
  const matched = { personId: known.person_id, known };
  // Asked first, so whoever runs the school joins without a warning and without a look at their
  // standing.
  if (runsSchool(db, school, known.person_id)) return { ...matched, joins: true };
  // Even with an error the account is returned, so the rest of the file can still be checked and
  // one report can tell everything.
  if (!mayBeListed(db, school, known.person_id)) {
    note(report, "teacher_emails_of_others", email);
    return matched;
  }
  const standing = standingOf(db, school, known);
  // The two cases that join give warnings; the last three are errors and don't join. Classes come
  // along just with a first school.
  switch (standing) {
    case "listed":
      return matched;
    case "first school":
      report.warnings.new_teachers_to_be_added_warnings.push(email);
      return { ...matched, joins: true, bringsClasses: true };
    case "further school":
      report.warnings.existing_teachers_in_different_org.push(email);
      return { ...matched, joins: true };
    case "other district":
      note(report, "existing_teachers_in_different_org", email);
      return matched;
    case "unproven address":
      note(report, "unconfirmed_teacher_emails", email);
      return matched;
    case "foreign address":
      note(report, "teacher_emails_with_invalid_domains", email);
      return matched;
  }
}

/** The student of this school with that ID or address. Accounts of others stay out of reach, and keep their address. */
export function matchStudent(
  { db }: Service,
  school: School,
  student: FileStudent,
  /** All of the file, by their keys. */
  students: ReadonlyMap<string, FileStudent>,
  report: RosterDryRunReport,
): Matched & { studentId?: string; email?: string } {
  const { key } = student;
  let { studentId } = student;
  const [email] = student.emails;
  // The last argument tells whether a number is itself a key in the file, and so belongs to
  // another row's student.
  const byId =
    studentId === undefined
      ? undefined
      : studentWithNumber(db, school.org_id, studentId, (whole) => students.has(whole));
  // Looks no further than accounts whose home school this is. If several have had the address, one
  // that is present comes first.
  const byEmail = db.get<PersonRow>(
    `SELECT person.* FROM known_address JOIN person USING (person_id) JOIN home_school USING (person_id)
     WHERE known_address.email = @email AND org_id = @orgId ORDER BY is_present DESC`,
    { email, orgId: school.org_id },
  );
  // The ID outweighs the address when the two lead to different accounts.
  const known = byId ?? byEmail;
  // Searches beyond this school, unlike `byEmail`. A holder who is an untouched student doesn't
  // block the address for somebody without one; any other holder does.
  const holder = email === undefined ? undefined : personByEmail(db, email);
  // Who has an address keeps it, and needs nobody else's.
  const isTaken =
    holder !== undefined &&
    holder.person_id !== known?.person_id &&
    Boolean(known?.email || !isUntouchedStudent(db, holder.person_id));
  if (byId && byEmail && byEmail.person_id !== byId.person_id) {
    const other = byEmail.org_person_id ?? byEmail.display_name;
    (report.errors.students_with_same_email ??= {})[email!] = [other, key];
  } else if (isTaken) {
    // Whose it is isn't for the school to know.
    report.warnings.students_with_emails_of_others.push({ student_id: key, email: email! });
  } else if (byId?.email && student.emails.size === 1 && !byEmail) {
    note(report, "students_with_multiple_emails", key);
  } else if (email && !byEmail && isForeign(school, email)) {
    note(report, "students_with_invalid_emails", email);
  }
  const stored = known?.org_person_id;
  // The stored ID stays if it led to the account, or if the file's differs from it by lost zeros.
  // Otherwise the file's ID goes on to the caller, with a warning.
  if (stored && (byId || hasLostZeros(stored, studentId ?? ""))) {
    studentId = stored;
  } else if (known && !byId && studentId !== undefined) {
    report.warnings.students_reusing_email_and_overwriting_id.push({
      email: email!,
      current_student_id: known.org_person_id,
      new_student_id: studentId,
    });
  }
  // For a known student, the first name that doesn't fit the account; for a new one, simply the
  // first name.
  const name = [...student.names.keys()].find((typed) => !known || !isCalled(known, typed));
  if (known && name !== undefined) {
    report.warnings.students_with_other_names.push({
      student_id: key,
      name,
      current_name: known.display_name,
    });
  } else if (name !== undefined && studentsCalled(db, school.org_id, name).length) {
    const namesake = `${IS_UNKNOWN} AND folded(org_student.display_name) = folded(@name)`;
    const lacks_id = studentId !== undefined && db.has(namesake, { orgId: school.org_id, name });
    report.warnings.new_students_with_known_names.push({ student_id: key, name, lacks_id });
  }
  return {
    personId: known?.person_id ?? newId("person"),
    known,
    studentId,
    email: isTaken ? undefined : email,
  };
}

/** In any order: "Ash, Tom" is Tom Ash. */
function isCalled(person: PersonRow, typed: string): boolean {
  // Sorting the words makes their order irrelevant, but their number still counts: "Ann Ann Lee"
  // is not "Ann Lee".
  const words = (name: string) =>
    folded(name)
      .split(/[\s,]+/)
      .filter(Boolean)
      .sort()
      .join(" ");
  return [person.display_name, wholeName(person)].some((name) => words(name) === words(typed));
}

/** Whether the student can sign in as their classes ask for it. */
export function checkAccount(
  { db }: Service,
  { key, names, emails, passwords }: FileStudent,
  modes: ReadonlySet<string>,
  known: PersonRow | undefined,
  report: RosterDryRunReport,
): void {
  // An address in the file or one already in the account will do.
  const hasEmail = emails.size > 0 || Boolean(known?.email);
  const [password] = passwords;
  if (names.size > 1) report.warnings.students_with_multiple_names[key] = [...names.keys()];
  if (emails.size > 1) note(report, "students_with_multiple_emails", key);
  if (modes.has("google") && modes.has("email")) note(report, "students_with_google_and_email_accounts", key);
  if (!hasEmail && (modes.has("google") || modes.has("email"))) note(report, "students_missing_email", key);
  // A missing password matters just for classes with the "email" mode, and not if the account has
  // one already. Without an address the line above has noted the student, so they aren't noted
  // twice.
  if (password === undefined) {
    if (modes.has("email") && hasEmail && !known?.password_hash)
      note(report, "students_missing_password", key);
    return;
  }
  if (!hasEmail) note(report, "non_email_students_with_passwords", key);
  if (passwords.size > 1) note(report, "students_with_multiple_passwords", key);
  const fault = passwordFault(password);
  if (fault) note(report, fault, key);
  // Who has another's password has their account: only a school's students get one from it.
  const isForOthers =
    known && (known.account_type !== null || rolesOf(db, known.person_id).some((role) => role !== "student"));
  if (isForOthers) note(report, "students_with_bad_password", key);
}

/** Schools without domains of their own take any address. */
function isForeign({ domains }: School, email: string): boolean {
  return domains.length > 0 && !domains.includes(email.slice(email.lastIndexOf("@") + 1).toLowerCase());
}
