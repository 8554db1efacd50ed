import type { SchoolTeacherInfo } from "../../src/core/records/school_people";
import type { Database } from "../database/database";
import { administersSchool } from "./rights";
import { rolesOf } from "./roles";
import type { PersonRow } from "./rows";

/** Whom a school lists as its teachers. Co-teachers whom somebody has let into a class belong to no list. */

export function isListed(db: Database, orgId: string, personId: string): boolean {
  return db.has(
    "SELECT 1 FROM person_role WHERE person_id = @personId AND role = 'teacher' AND scope_id = @orgId",
    { personId, orgId },
  );
}

/** Listed there, or an administrator. */
export function belongsToSchool(db: Database, personId: string, orgId: string): boolean {
  return isListed(db, orgId, personId) || administersSchool(db, personId, orgId);
}

export function isTeacher(db: Database, personId: string): boolean {
  return rolesOf(db, personId).includes("teacher");
}

/**
 * Anybody can sign up with an address that isn't theirs, or change to one. It counts once a mail to it was answered, or
 * where a school has entered it for somebody of its own who hasn't come in yet, even if it has let them go since.
 */
export function hasProvenAddress(
  db: Database,
  { person_id, email_verified, account_type, password_hash }: PersonRow,
): boolean {
  const isOfSchool = () =>
    password_hash === null && (listingSchools(db, person_id).length > 0 || !hasEverComeIn(db, person_id));
  return Boolean(email_verified) || account_type !== null || isOfSchool();
}

/** Whoever makes an account of their own comes in at once, and so do strangers who get hold of one. */
function hasEverComeIn(db: Database, personId: string): boolean {
  return db.has("SELECT 1 FROM presence WHERE person_id = @personId", { personId });
}

/** What to tell whoever wants to give somebody a right by such an address. */
export const UNPROVEN_ADDRESS = [
  "This address isn't confirmed yet",
  'Please ask its owner to confirm it first. A new password by "Forgot Password" on the sign-in page does so, too.',
] as const;

/** From now on their account is the school's to manage. */
export function listTeacher(db: Database, orgId: string, personId: string): void {
  db.put("person_role", { person_id: personId, role: "teacher", scope_id: orgId });
  db.remove("person_role", { person_id: personId, role: "teacher", scope_id: "" });
}

export function listingSchools(
  db: Database,
  personId: string,
): { org_id: string; district_id: string | null }[] {
  return db.all(
    "SELECT org_id, district_id FROM person_role JOIN org ON org_id = scope_id WHERE person_id = @personId AND role = 'teacher'",
    { personId },
  );
}

export function taughtClasses(db: Database, personId: string) {
  return db.all<{ class_id: string; class_name: string; settings: string }>(
    `SELECT class_id, class_name, settings FROM class_teacher JOIN class USING (class_id)
     WHERE person_id = @personId AND archive_date IS NULL
     ORDER BY counted(folded(class_name))`,
    { personId },
  );
}

export function presentTeacher(db: Database, row: PersonRow): SchoolTeacherInfo {
  const { person_id, first_name, last_name, display_name, email } = row;
  return {
    person_id,
    first_name,
    last_name,
    display_name,
    email: email ?? "",
    teaches_ids: taughtClasses(db, person_id).map(({ class_id }) => class_id),
    org_teaches_orgs_ids: listingSchools(db, person_id).map(({ org_id }) => org_id),
  };
}
