/*
 * Puts people into classes by writing class_member rows. addStudent makes its checks first and
 * throws a ServiceError before it writes, so a refused student leaves no row. createSampleClass
 * skips these checks, because its class and student have ids made on the spot.
 */
import { SIGN_IN_ERRORS } from "../../src/core/records/sign_in";
import { ServiceError } from "../http/errors";
import { newId } from "../ids";
import type { Service } from "../service";
import { isStudentOf, isTeacherOf } from "./rights";

const MOST_STUDENTS = 150;

export function addStudent({ db, now }: Service, classId: string, personId: string): void {
  if (isStudentOf(db, personId, classId)) {
    throw new ServiceError(SIGN_IN_ERRORS.alreadyMemberOfClass, "You are already in this class.");
  }
  if (isTeacherOf(db, personId, classId)) {
    throw new ServiceError(400, "You teach this class.", "Please use a student's account to join it.");
  }
  // Students who have left keep their row but free their place. With 149 present the next one gets
  // in as the 150th, and with 150 the call throws.
  const count = db.count(
    "SELECT count(*) FROM class_member WHERE class_id = @classId AND role = 'student' AND leave_date IS NULL",
    { classId },
  );
  if (count >= MOST_STUDENTS) {
    throw new ServiceError(400, "This class is full.", `A class has room for ${MOST_STUDENTS} students.`);
  }
  db.put("class_member", {
    ...{ class_id: classId, person_id: personId, role: "student" },
    join_date: now(),
    leave_date: null,
  });
}

/** A class with the made-up student, for teachers who want to look around first. */
export function createSampleClass({ db, now }: Service, teacherId: string): void {
  const class_id = newId("class");
  const person_id = newId("person");
  // One reading of the clock serves all the rows, so class, members and student carry the same
  // date.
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
