import type { RoleName } from "../../src/core/records/account";
import type { Database } from "../database/database";
import type { OrgRow } from "./rows";

/** What the person is, in the order in which the app offers the roles. Who belongs to nothing begins as a student. */
export function rolesOf(db: Database, personId: string): RoleName[] {
  const names: RoleName[] = [
    "teacher",
    "student",
    "parent",
    "org_admin",
    "district_admin",
    "admin",
    "admin_manager",
    "support",
  ];
  const roles = db.column("SELECT role FROM account_role WHERE person_id = @personId", { personId });
  return roles.length ? names.filter((name) => roles.includes(name)) : ["student"];
}

export function teacherEmails(db: Database, classId: string): string[] {
  return db.column(
    "SELECT email FROM class_teacher JOIN person USING (person_id) WHERE class_id = @classId AND email IS NOT NULL",
    { classId },
  );
}

/** The schools that list the person as a teacher or whose classes they teach. */
export function taughtSchools(db: Database, personId: string): OrgRow[] {
  return db.all<OrgRow>(
    `SELECT * FROM org WHERE org_id IN (
       SELECT scope_id FROM person_role WHERE person_id = @personId AND role = 'teacher'
       UNION SELECT org_id FROM class_teacher JOIN class USING (class_id)
         WHERE person_id = @personId AND archive_date IS NULL)
     ORDER BY name`,
    { personId },
  );
}
