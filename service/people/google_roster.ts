import type { Database } from "../database/database";
import { ServiceError } from "../http/errors";
import type { Service } from "../service";
import { addStudents } from "./membership";
import { isOnlyStudent } from "./only_student";
import { isStudentOf, isTeacherOf, managesStudent } from "./rights";
import { orgRow, type ClassRow } from "./rows";
import { schoolSettings } from "./school_settings";

/** Keeps a place in the class for whoever signs in at Google with one of the addresses. Answers those who aren't there yet. */
export function awaitGoogleStudents({ db }: Service, classId: string, emails: string[]): string[] {
  return db.column(
    `INSERT INTO google_roster (class_id, email)
     SELECT @classId, value FROM json_each(@emails) WHERE value NOT IN (
       SELECT lower(email) FROM present_member JOIN person USING (person_id)
       WHERE class_id = @classId AND email IS NOT NULL)
     ON CONFLICT DO UPDATE SET email = excluded.email RETURNING email`,
    { classId, emails: JSON.stringify(emails) },
  );
}

/**
 * Whom a school lists comes by such a list into classes of that school or its district alone, and so does every adult: one
 * from elsewhere may be made up.
 */
const IS_WITHIN_REACH = `(
  @isOnlyStudent
    AND NOT EXISTS (SELECT 1 FROM org_student WHERE person_id = @personId AND org_student.archive_date IS NULL)
  OR EXISTS (SELECT 1 FROM org AS own JOIN org AS place ON place.org_id = class.org_id
    WHERE (own.org_id = place.org_id OR own.district_id = place.district_id) AND own.org_id IN (
      SELECT org_id FROM org_student WHERE person_id = @personId AND org_student.archive_date IS NULL
      UNION SELECT scope_id FROM person_role WHERE person_id = @personId)))`;

/** Call it when Google has said whose address it is. */
export function joinAwaitingClasses(service: Service, personId: string, email: string): void {
  const { db } = service;
  const classes = db.all<ClassRow>(
    `SELECT class.* FROM google_roster JOIN class USING (class_id)
     WHERE email = @email AND class.archive_date IS NULL AND ${IS_WITHIN_REACH}`,
    { email, personId, isOnlyStudent: isOnlyStudent(db, personId) },
  );
  for (const row of classes) {
    const { class_id: classId } = row;
    if (isTeacherOf(db, personId, classId) || isStudentOf(db, personId, classId)) continue;
    // The list gives no right over somebody whom a school or a class that goes on looks after.
    const areGuests =
      db.has(
        `SELECT 1 FROM home_school WHERE person_id = @personId UNION ALL
         SELECT 1 FROM home_class JOIN class USING (class_id) WHERE person_id = @personId AND archive_date IS NULL`,
        { personId },
      ) && !isTheirs(db, row, personId, email);
    try {
      addStudents(service, classId, [personId], { areGuests });
    } catch (error) {
      // The class is full, which must keep nobody out of their account.
      if (!(error instanceof ServiceError)) throw error;
    }
  }
  db.remove("google_roster", { email });
}

/** A teacher's own student, or a school's, which has given them the address or lists them at least in its district. */
function isTheirs(db: Database, { class_id, org_id }: ClassRow, personId: string, email: string): boolean {
  const { valid_domains } = schoolSettings(orgRow(db, org_id));
  return (
    valid_domains.some((domain) => email.toLowerCase().endsWith(`@${domain.toLowerCase()}`)) ||
    (org_id !== null &&
      db.has("SELECT 1 FROM org_student WHERE person_id = @personId AND archive_date IS NULL", {
        personId,
      })) ||
    db
      .column("SELECT person_id FROM class_teacher WHERE class_id = @class_id", { class_id })
      .some((teacherId) => managesStudent(db, teacherId, personId))
  );
}
