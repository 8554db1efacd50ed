/*
 * Archives students of a school, brings them back, and counts what the school has archived. The
 * two student handlers first settle school and student through schoolStudent, then pass plain ids
 * to a function that does its updates in one transaction. The only link between leaving and
 * returning is that the dates in class_member and org_student are equal, so code that alters one
 * of them decides which classes a student gets back.
 */
import type { ArchivedModel } from "../../../src/core/records/school_tables";
import type { Database } from "../../database/database";
import type { ApiRequest } from "../../http/api";
import { refused } from "../../http/errors";
import type { PersonSession } from "../../rights";
import { administeredSchool } from "../../people/administered_school";
import { MOST_STUDENTS } from "../../people/membership";
import { allowStudentOf, isShownAtSchool } from "../../people/rights";
import type { Service } from "../../service";

const ARCHIVED: Record<ArchivedModel, string> = {
  classes: "SELECT count(*) FROM class WHERE org_id = @orgId AND archive_date IS NOT NULL",
  students: "SELECT count(*) FROM school_student WHERE org_id = @orgId AND archive_date IS NOT NULL",
  skills: "SELECT count(*) FROM skill WHERE org_id = @orgId AND is_archived",
};

export function archivedCount(request: ApiRequest<PersonSession>): { archived_count: number } {
  const model = request.parameters.text("model_name");
  // Object.hasOwn lets through just the three keys above. A plain lookup would also find inherited
  // names such as "toString" and pass a function on as SQL.
  if (!Object.hasOwn(ARCHIVED, model)) throw refused("There are no such records.");
  const orgId = administeredSchool(request);
  return { archived_count: request.db.count(ARCHIVED[model as ArchivedModel], { orgId }) };
}

export function archiveStudent(request: ApiRequest<PersonSession>): void {
  const { orgId, studentId } = schoolStudent(request);
  archiveSchoolStudent(request.service, orgId, studentId);
}

/** Who is archived attends no class of the school; the work stays. Both have the same date, by which it is undone. */
export function archiveSchoolStudent({ db, now }: Service, orgId: string, studentId: string): void {
  // The clock is read once for both updates. Two readings could differ, and then no class would
  // match on return. Example: a student left class A at 100 and is archived at 500 while in class
  // B. B gets 500, A keeps 100, so only B comes back.
  const values = { orgId, studentId, now: now() };
  db.transaction(() => {
    db.run(
      `UPDATE class_member SET leave_date = @now
       WHERE person_id = @studentId AND role = 'student' AND leave_date IS NULL
         AND class_id IN (SELECT class_id FROM class WHERE org_id = @orgId)`,
      values,
    );
    // The condition on archive_date keeps the first date if the student is already archived.
    db.run(
      `UPDATE org_student SET archive_date = @now
       WHERE org_id = @orgId AND person_id = @studentId AND archive_date IS NULL`,
      values,
    );
  });
}

export function activateStudent(request: ApiRequest<PersonSession>): void {
  const { db } = request;
  const { orgId, studentId } = schoolStudent(request);
  // This comes before any change, so a refusal leaves the student archived. With several full
  // classes, the message names the first in name order.
  const full = classesToReturnTo(db, orgId, studentId).find(({ is_full }) => is_full);
  if (full) {
    throw refused(`${full.class_name} is full.`, "They would come back to it. Please make room there first.");
  }
  activateSchoolStudent(db, orgId, studentId);
}

/** The classes to which an archived student would come back. They may have gone on with others, or filled up. */
export function classesToReturnTo(
  db: Database,
  orgId: string,
  studentId: string,
): { class_name: string; is_full: number }[] {
  // A class holding exactly MOST_STUDENTS counts as full, since the student would be one more;
  // sample students take no place. For a student who isn't archived the date is NULL, equality
  // with NULL matches nothing, and the list is empty.
  return db.all(
    `SELECT class_name, (
         SELECT count(*) FROM class_student JOIN person USING (person_id)
         WHERE class_student.class_id = former.class_id AND NOT is_sample) >= @most AS is_full
     FROM class_member AS former JOIN class USING (class_id) JOIN org_student USING (org_id, person_id)
     WHERE person_id = @studentId AND org_id = @orgId AND role = 'student'
       AND leave_date = org_student.archive_date AND class.archive_date IS NULL
     ORDER BY counted(folded(class_name))`,
    { orgId, studentId, most: MOST_STUDENTS },
  );
}

/** They come back to the classes in which they were, also to those that have ended: `org_student_returned`. */
export function activateSchoolStudent(db: Database, orgId: string, studentId: string): void {
  const values = { orgId, studentId };
  db.transaction(() => {
    db.run(
      `UPDATE class_member SET leave_date = NULL
       WHERE person_id = @studentId AND role = 'student'
         AND leave_date = (
           SELECT archive_date FROM org_student WHERE org_id = @orgId AND person_id = @studentId)
         AND class_id IN (SELECT class_id FROM class WHERE org_id = @orgId AND archive_date IS NULL)`,
      values,
    );
    // Must follow the update above, whose subquery still reads this date. Cleared first, it would
    // match no class.
    db.change("org_student", { org_id: orgId, person_id: studentId, archive_date: null });
  });
}

function schoolStudent(request: ApiRequest<PersonSession>) {
  const { db, session } = request;
  const [orgId, studentId] = [administeredSchool(request), request.parameters.text("student_id")];
  // The result of allowStudentOf is not used, so it can stop the request only by throwing.
  if (!isShownAtSchool(db, session.personId, orgId, studentId)) allowStudentOf(db, studentId, orgId);
  return { orgId, studentId };
}
