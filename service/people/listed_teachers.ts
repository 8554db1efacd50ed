import type { SchoolTeacherInfo } from "../../src/core/records/school_people";
import type { Database } from "../database/database";
import { rolesOf } from "./roles";
import type { PersonRow } from "./rows";

/** Whom a school lists as its teachers. Co-teachers whom somebody has let into a class belong to no list. */

export function isListed(db: Database, orgId: string, personId: string): boolean {
  return db.has(
    "SELECT 1 FROM person_role WHERE person_id = @personId AND role = 'teacher' AND scope_id = @orgId",
    { personId, orgId },
  );
}

export function isTeacher(db: Database, personId: string): boolean {
  return rolesOf(db, personId).includes("teacher");
}

/** From now on their account is the school's to manage. */
export function listTeacher(db: Database, orgId: string, personId: string): void {
  db.put("person_role", { person_id: personId, role: "teacher", scope_id: orgId });
  db.run("DELETE FROM person_role WHERE person_id = @personId AND role = 'teacher' AND scope_id = ''", {
    personId,
  });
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
     ORDER BY folded(class_name)`,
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
