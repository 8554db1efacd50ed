import { CREATION_LIMITS } from "../../src/core/records/creation_limits";
import { SIGN_IN_ERRORS } from "../../src/core/records/sign_in";
import { ServiceError } from "../http/errors";
import { newId } from "../ids";
import type { Service } from "../service";
import type { ClassRow } from "./rows";
import { administersSchool, isStudentOf, isTeacherOf } from "./rights";

export const MOST_STUDENTS = CREATION_LIMITS.max_students_per_class;

export function addStudent(service: Service, classId: string, personId: string): void {
  if (isStudentOf(service.db, personId, classId)) {
    // Who comes themselves wants to be there, whoever has named them before.
    service.db.change("class_member", { class_id: classId, person_id: personId, by_list: false });
    throw new ServiceError(SIGN_IN_ERRORS.alreadyMemberOfClass, "You are already in this class.");
  }
  addStudents(service, classId, [personId]);
}

/** All of them or none. Those who are in the class already just stay. */
export function addStudents(
  { db, now }: Service,
  classId: string,
  personIds: string[],
  { by_list = false } = {},
): void {
  db.transaction(() => {
    for (const person_id of personIds) {
      if (isTeacherOf(db, person_id, classId)) {
        throw new ServiceError(
          400,
          "Teachers can't be students of their own class.",
          "Please use a student's account.",
        );
      }
      if (isStudentOf(db, person_id, classId)) continue;
      const member = { class_id: classId, person_id, role: "student", by_list };
      db.put("class_member", { ...member, join_date: now(), leave_date: null });
      db.run(
        `UPDATE org_student SET archive_date = NULL
         WHERE person_id = @person_id AND org_id = (SELECT org_id FROM class WHERE class_id = @classId)`,
        { person_id, classId },
      );
    }
    const count = db.count(
      `SELECT count(*) FROM class_student JOIN person USING (person_id)
       WHERE class_id = @classId AND NOT is_sample`,
      { classId },
    );
    if (count > MOST_STUDENTS) {
      throw new ServiceError(400, "This class is full.", `A class has room for ${MOST_STUDENTS} students.`);
    }
  });
}

/**
 * Nobody could open a class without a teacher. So in a school the administrator takes over from the last one: whoever
 * asks, or else the first on the school's list. Answers whether that was needed.
 */
export function removeTeacherOf(
  { db, now }: Service,
  { class_id, org_id }: Pick<ClassRow, "class_id" | "org_id">,
  teacherId: string,
  askedBy: string,
): boolean {
  const isLast = !db.has(
    `SELECT 1 FROM class_teacher WHERE class_id = @class_id
     AND person_id != @teacherId`,
    { class_id, teacherId },
  );
  const successor =
    askedBy !== teacherId && administersSchool(db, askedBy, org_id)
      ? askedBy
      : db.get<{ person_id: string }>(
          `SELECT person_id FROM person_role JOIN person USING (person_id)
           WHERE scope_id = @org_id AND role = 'org_admin' AND person_id != @teacherId ORDER BY create_date`,
          { org_id, teacherId },
        )?.person_id;
  if (isLast && !successor) {
    throw new ServiceError(
      409,
      "This class has no other teacher.",
      "Please invite another teacher first, or archive the class.",
    );
  }
  db.transaction(() => {
    db.run(
      "UPDATE class_member SET leave_date = @now WHERE class_id = @class_id AND person_id = @teacherId",
      { class_id, teacherId, now: now() },
    );
    if (isLast) {
      const teacher = { class_id, person_id: successor, role: "teacher" };
      db.put("class_member", { ...teacher, join_date: now(), leave_date: null });
    }
  });
  return isLast;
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
