import type { Service } from "../service";
import { addStudents } from "./membership";
import { isStudentOf, isTeacherOf } from "./rights";

/** Keeps a place in the class for whoever signs in at Google with the address. */
export function awaitGoogleStudent({ db }: Service, classId: string, email: string): void {
  db.put("google_roster", { class_id: classId, email });
}

/**
 * Whom a school lists comes by such a list into classes of that school or its district alone: one from elsewhere may be
 * made up, and teachers of a student get at their account.
 */
const IS_WITHIN_REACH = `(
  NOT EXISTS (SELECT 1 FROM org_student WHERE person_id = @personId AND org_student.archive_date IS NULL)
  OR EXISTS (SELECT 1 FROM org_student JOIN org AS own USING (org_id) JOIN org AS place ON place.org_id = class.org_id
    WHERE person_id = @personId AND org_student.archive_date IS NULL
      AND (own.org_id = place.org_id OR own.district_id = place.district_id)))`;

/** Call it when Google has said whose address it is. */
export function joinAwaitingClasses(service: Service, personId: string, email: string): void {
  const { db } = service;
  const classIds = db.column(
    `SELECT class_id FROM google_roster JOIN class USING (class_id)
     WHERE email = @email AND class.archive_date IS NULL AND ${IS_WITHIN_REACH}`,
    { email, personId },
  );
  for (const classId of classIds) {
    if (!isTeacherOf(db, personId, classId) && !isStudentOf(db, personId, classId)) {
      addStudents(service, classId, [personId]);
    }
  }
  db.run("DELETE FROM google_roster WHERE email = @email", { email });
}
