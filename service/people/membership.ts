import { CREATION_LIMITS } from "../../src/core/records/creation_limits";
import { SIGN_IN_ERRORS } from "../../src/core/records/sign_in";
import type { Database } from "../database/database";
import { overtaken, refused, ServiceError } from "../http/errors";
import { newId } from "../ids";
import type { Service } from "../service";
import type { ClassRow } from "./rows";
import { partPictures } from "./icons";
import { endInvitesOf } from "./colleague_invites";
import { belongsToSchool } from "./listed_teachers";
import { administersSchool, isHelperIn, isHomeClass, isStaff, isStudentOf, managedStudents } from "./rights";

type Place = Pick<ClassRow, "class_id" | "org_id">;

export const MOST_STUDENTS = CREATION_LIMITS.max_students_per_class;

export function addStudent(service: Service, classId: string, personId: string): void {
  const { db } = service;
  if (!isStudentOf(db, personId, classId)) {
    addStudents(service, classId, [personId]);
    return;
  }
  db.transaction(() => {
    const wasHome = isHomeClass(db, classId, personId);
    // Only a list had named them, or their school has let them go since. Now they say themselves who looks after them.
    db.remove("class_member", { class_id: classId, person_id: personId });
    addStudents(service, classId, [personId]);
    if (!wasHome && isHomeClass(db, classId, personId)) return;
    throw new ServiceError(SIGN_IN_ERRORS.alreadyMemberOfClass, "You are already in this class.");
  });
}

/** Those of the students whom a teacher may bring to a class: who is at its school, and whom they look after already. */
export function studentsToBring(
  db: Database,
  teacherId: string,
  orgId: string | null | undefined,
  ids: string[],
): Set<string> {
  const atSchool =
    orgId && belongsToSchool(db, teacherId, orgId)
      ? db.column(
          "SELECT person_id FROM home_school WHERE org_id = @orgId AND person_id IN (SELECT value FROM json_each(@ids))",
          { orgId, ids: JSON.stringify(ids) },
        )
      : [];
  return new Set([...atSchool, ...managedStudents(db, teacherId, ids)]);
}

/** All of them or none. Those who are in the class already just stay. Guests are no students of its school. */
export function addStudents(
  { db, now }: Service,
  classId: string,
  personIds: string[],
  { areGuests = false } = {},
): void {
  const ids = JSON.stringify(personIds);
  db.transaction(() => {
    const isTeacher = db.has(
      "SELECT 1 FROM class_teacher JOIN json_each(@ids) ON value = person_id WHERE class_id = @classId",
      { classId, ids },
    );
    if (isTeacher) {
      throw refused("Teachers can't be students of their own class.", "Please use a student's account.");
    }
    // In one go, as a teacher may bring twenty courses.
    const joined = db.column<string>(
      `INSERT INTO class_member (class_id, person_id, role, join_date, is_guest)
       SELECT @classId, value, 'student', @now, nullif(@areGuests, 0)
       FROM json_each(@ids) WHERE value NOT IN (SELECT person_id FROM class_student WHERE class_id = @classId)
       ON CONFLICT DO UPDATE SET
         role = excluded.role, join_date = excluded.join_date, leave_date = NULL, is_guest = excluded.is_guest
       RETURNING person_id`,
      { classId, ids, now: now(), areGuests },
    );
    db.run(
      `UPDATE org_student SET archive_date = NULL
       WHERE NOT @areGuests AND org_id = (SELECT org_id FROM class WHERE class_id = @classId)
         AND person_id IN (SELECT value FROM json_each(@joined))`,
      { classId, joined: JSON.stringify(joined), areGuests },
    );
    const count = db.count(
      `SELECT count(*) FROM class_student JOIN person USING (person_id)
       WHERE class_id = @classId AND NOT is_sample`,
      { classId },
    );
    refuseFullClass(count);
    partPictures({ db }, classId, joined);
  });
}

export function refuseFullClass(count: number): void {
  if (count <= MOST_STUDENTS) return;
  throw refused("This class is full.", `A class has room for ${MOST_STUDENTS} students.`);
}

/**
 * Nobody could open a class without a teacher. So in a school the administrator takes over from the last one: whoever
 * asks, or else, as when Kivora's staff help, the first on the school's list. Answers whether that was needed.
 *
 * Helpers whom somebody takes out, and teachers whom a school lets go while they teach there, lose all that they have given in
 * the class. Dialogs say so first. In any other case it is the class's from now on.
 */
export function removeTeacherOf(
  service: Service,
  { class_id, org_id }: Place,
  teacherId: string,
  askedBy: string | undefined,
): boolean {
  const { db, now } = service;
  const isLast = !db.has(
    `SELECT 1 FROM class_teacher WHERE class_id = @class_id
     AND person_id != @teacherId`,
    { class_id, teacherId },
  );
  const successor =
    askedBy !== teacherId && administersSchool(db, askedBy, org_id) && !isStaff(db, askedBy)
      ? askedBy
      : db.get<{ person_id: string }>(
          `SELECT person_id FROM person_role JOIN person USING (person_id)
           WHERE scope_id = @org_id AND role = 'org_admin' AND person_id != @teacherId ORDER BY create_date`,
          { org_id, teacherId },
        )?.person_id;
  if (isLast && !successor) {
    throw overtaken(
      "This class has no other teacher.",
      "Please invite another teacher first, or archive the class.",
    );
  }
  const isShutOut = askedBy !== undefined && askedBy !== teacherId && isHelperIn(db, teacherId, class_id);
  const leave_date = now();
  db.transaction(() => {
    if (askedBy !== teacherId) endInvitesOf(service, "coteacher_invite", class_id, teacherId);
    const shut_out_date = isShutOut ? leave_date : null;
    db.change("class_member", { class_id, person_id: teacherId, leave_date, shut_out_date });
    if (isLast) {
      const teacher = { class_id, person_id: successor, role: "teacher", is_guest: true } as const;
      db.put("class_member", { ...teacher, join_date: now(), leave_date: null });
    }
  });
  return isLast;
}

/** Those of a school where an administrator only stands in for the last teacher. */
export function classesTakenOver(db: Database, ids: { orgId: string; adminId: string }): ClassRow[] {
  return db.all(
    `SELECT class.* FROM class_member JOIN class USING (class_id) WHERE org_id = @orgId
       AND person_id = @adminId AND role = 'teacher' AND leave_date IS NULL AND is_guest
     ORDER BY counted(folded(class_name))`,
    ids,
  );
}

/** A class with the made-up student, for teachers who want to look around first. */
export function createSampleClass({ db, now }: Service, teacherId: string): void {
  const class_id = newId("class");
  const person_id = newId("person");
  const create_date = now();
  const settings = JSON.stringify({ sample_student_enabled: true, icon: "sprout" });
  db.put("class", { class_id, class_name: "Sample Class", settings, create_date });
  db.put("class_member", { class_id, person_id: teacherId, role: "teacher", join_date: create_date });
  db.put("person", {
    person_id,
    display_name: "Sample Student",
    is_sample: true,
    photo: "leaf",
    create_date,
  });
  db.put("class_member", { class_id, person_id, role: "student", join_date: create_date });
}
