import type { ArchivedClassSection } from "../../../src/core/records/classes";
import type { ClassInfo } from "../../../src/core/records/class_info";
import type { Database } from "../../database/database";
import type { ApiRequest } from "../../http/api";
import { overtaken } from "../../http/errors";
import { allow, type PersonSession } from "../../rights";
import { isStillGiven } from "../../people/given";
import { presentClass } from "../../people/present_class";
import { classRow } from "../../people/rows";
import { managedClass } from "../../people/requested_class";
import { isStaff } from "../../people/rights";
import { noteDeed } from "../../core/deeds";
import { checkPasscode } from "../../core/passcode";
import { signOutDevices } from "./sign_out_students";

/** The classes that somebody has taught, school by school. */
export function archivedClasses({ db, session }: ApiRequest<PersonSession>): {
  archived_classes: ArchivedClassSection[];
} {
  const classes = db.all<{ class_id: string; class_name: string; school: string | null; students: number }>(
    `SELECT class_id, class_name, org.name AS school, (
       SELECT count(*) FROM class_student AS student
       WHERE student.class_id = class.class_id
     ) AS students
     FROM class JOIN class_teacher USING (class_id) LEFT JOIN org USING (org_id)
     WHERE person_id = @personId AND archive_date IS NOT NULL
     ORDER BY org.name IS NULL, org.name, archive_date DESC`,
    { personId: session.personId },
  );
  const sections: ArchivedClassSection[] = [];
  for (const { class_id, class_name, school, students } of classes) {
    const section_name = school ?? "My Classes";
    if (sections.at(-1)?.section_name !== section_name) sections.push({ section_name, classes: [] });
    const subtitle = `${students} student${students === 1 ? "" : "s"}`;
    sections.at(-1)!.classes.push({ class_id, title: class_name, subtitle });
  }
  return { archived_classes: sections };
}

/** The class leaves everybody's lists, and its codes let nobody in. All work stays. */
export function archiveClass(request: ApiRequest<PersonSession>): { class: ClassInfo } {
  const { class_id, archive_date } = managedClass(request);
  const { service, db, session } = request;
  signOutDevices(service, class_id);
  // A colleague may have done so: what people keep of it goes by the first date.
  db.change("class", { class_id, archive_date: archive_date ?? service.now() });
  return { class: presentClass(service, classRow(db, class_id)!, session) };
}

export function restoreClass(request: ApiRequest<PersonSession>): { class: ClassInfo } {
  const { class_id } = managedClass(request);
  const { service, db, session } = request;
  bringClassBack(db, class_id);
  return { class: presentClass(service, classRow(db, class_id)!, session) };
}

/**
 * With those who are in it: their school may have archived them since with all who were in no class any more. Whoever has gone
 * elsewhere stays there. Whom the school has archived by name left the class with that, and only the school takes them back.
 * If nobody uses the class again, they go back with it: `class_ended`.
 */
export function bringClassBack(db: Database, class_id: string): void {
  db.transaction(() => {
    db.run(
      `UPDATE org_student SET archive_date = NULL, former_archive_date = org_student.archive_date
       FROM class JOIN class_member AS member USING (class_id)
       WHERE class_id = @class_id AND member.role = 'student'
         AND member.leave_date IS NULL AND member.is_guest IS NOT 1
         AND org_student.org_id = class.org_id AND org_student.person_id = member.person_id
         AND org_student.archive_date >= class.archive_date
         AND NOT EXISTS (
           SELECT 1 FROM former_school
           WHERE former_school.org_id = class.org_id AND former_school.person_id = member.person_id)
         AND NOT EXISTS (
           SELECT 1 FROM class_member AS next JOIN class AS outside USING (class_id)
           WHERE next.person_id = member.person_id AND next.role = 'student' AND next.leave_date IS NULL
             AND next.is_guest IS NOT 1 AND outside.org_id IS NULL
             AND next.join_date >= org_student.archive_date)`,
      { class_id },
    );
    db.change("class", { class_id, archive_date: null });
  });
}

export function deleteArchivedClass(request: ApiRequest<PersonSession>): void {
  const { class_id, archive_date } = managedClass(request);
  if (archive_date === null) {
    throw overtaken("This class isn't archived any more.", "Please archive it before you delete it.");
  }
  deleteClass(request.db, class_id);
}

/** For Kivora's staff, who help classes that are stuck. */
export function deleteClassAsStaff(request: ApiRequest<PersonSession>): void {
  const { db, session } = request;
  allow(isStaff(db, session.personId));
  const { class_id } = managedClass(request);
  checkPasscode(request, "The class was not deleted.");
  deleteClass(db, class_id);
  noteDeed(request, class_id, "class deleted");
}

/** With all that was made in it, and its students who have no school, other class or sign-in of their own. */
function deleteClass(db: Database, class_id: string): void {
  db.transaction(() => {
    db.run(
      `DELETE FROM person WHERE email IS NULL AND person_id IN (
         SELECT person_id FROM class_member WHERE class_id = @class_id AND role = 'student')
       AND person_id NOT IN (SELECT person_id FROM class_member WHERE class_id != @class_id)
       AND person_id NOT IN (SELECT person_id FROM org_student)
       AND person_id NOT IN (SELECT owner_id FROM outside_id)`,
      { class_id },
    );
    // Children sign in with last year's codes at home. So a class in which their school looks after them now keeps these.
    db.run(
      `UPDATE home_code SET giver_id = NULL, class_id = ifnull((
         SELECT next.class_id FROM home_class AS next CROSS JOIN class USING (class_id)
         WHERE next.person_id = home_code.person_id AND next.class_id != @class_id
           AND org_id = (SELECT org_id FROM class AS ended WHERE ended.class_id = @class_id)), class_id)
       WHERE class_id = @class_id AND ${isStillGiven("home_code")}`,
      { class_id },
    );
    db.remove("outside_id", { owner_id: class_id });
    db.remove("class", { class_id });
  });
}
