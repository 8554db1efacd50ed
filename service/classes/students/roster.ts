/*
 * Brings students into a class, takes them out and finds them in the class's school. A request
 * first goes through `managedClass` or `visibleClass`, which settle the class and the caller's
 * right to it. Students given by id then pass `checkedStudents`, while typed names become people
 * in `newStudents`; both ways meet in `addStudents`. That happens inside a transaction, so a
 * refusal halfway leaves neither new people nor memberships. Leaving only dates the membership.
 */
import type { RecordList } from "../../../src/core/records/account";
import {
  STUDENT_SEPARATOR,
  type AddedStudents,
  type SchoolStudent,
} from "../../../src/core/records/class_students";
import type { StudentRecord } from "../../../src/core/records/class_info";
import { checkedStudentEmail, checkedPassword } from "../../accounts/sign_up";
import { keepForSchool, replaceWaysIn } from "../../accounts/ways_in";
import type { ApiRequest } from "../../http/api";
import { overtaken, refused } from "../../http/errors";
import { hashInBackground } from "../../passwords";
import type { PersonSession, Session } from "../../rights";
import { addStudents, studentsToBring } from "../../people/membership";
import { presentClass, presentStudent, studentsFor } from "../../people/present_class";
import { list } from "../../http/record_list";
import { classRow, personRow, type ClassRow } from "../../people/rows";
import { managedClass, visibleClass } from "../../people/requested_class";
import { allowStudentOf, managesClass, managesStudent } from "../../people/rights";
import { LONGEST_STUDENT_ID } from "../../people/student_ids";
import type { Service } from "../../service";
import { findSchoolStudent, isOf, presentSchoolStudent, refuseGuest, refuseTakenId } from "./directory";
import { namesIn, newStudent } from "./new_students";

/**
 * Promises a person's session and no more: a parent or a student gets this far, too, and is turned
 * away by `managedClass`.
 */
type TeacherRequest = ApiRequest<PersonSession>;

/**
 * Families and students read this list as well, so `studentsFor` is told whether the caller
 * manages the class. The kind of session is tested first, as only a person's has a `personId` to
 * ask about.
 */
export function classStudents(request: ApiRequest<Session>): { students: RecordList<StudentRecord> } {
  const { service, db, session } = request;
  const { class_id } = visibleClass(request);
  const isManaged = session.kind === "person" && managesClass(db, session.personId, class_id);
  return { students: list(studentsFor(service, class_id, session, isManaged)) };
}

/** Somebody new, by name, or a student of the school; with a way in where the class needs one. */
export async function addOneStudent(request: TeacherRequest): Promise<StudentRecord> {
  const { service, db, parameters } = request;
  const row = managedClass(request);
  const known = parameters.optionalText("student_id");
  // An id wins over a name: where `student_id` is given, `student_name` is never read.
  const [id] = known ? checkedStudents(request, row, [known]) : [];
  // Hashed before the transaction, whose callback is synchronous and can't wait for it.
  const password = parameters.has("student_password")
    ? await hashInBackground(checkedPassword(parameters, "student_password"))
    : null;
  const personId = db.transaction(() => {
    // There is a first one, as `newStudents` throws where the text holds no name.
    const studentId = id ?? newStudents(request, parameters.text("student_name"))[0]!;
    if (!id && row.org_id) giveSchoolId(request, row.org_id, studentId);
    addStudents(service, row.class_id, [studentId]);
    if (parameters.has("student_email")) giveAccount(request, studentId, password);
    return studentId;
  });
  // Read afresh, so that the reply has the school id and the address given above.
  return presentStudent(service, personRow(db, personId)!, true);
}

/**
 * No id, or a blank one, is fine: the student goes without. One that is taken throws within the
 * caller's transaction, which undoes the new person, too.
 */
function giveSchoolId({ db, parameters }: TeacherRequest, orgId: string, person_id: string): void {
  const schoolId = parameters.optionalText("student_org_id", LONGEST_STUDENT_ID)?.trim();
  if (!schoolId) return;
  refuseTakenId(db, orgId, schoolId);
  db.change("person", { person_id, org_person_id: schoolId });
}

/** For students who have come in with the class's code only. Others keep the way in that they have. */
function giveAccount(
  { service, db, parameters, session }: TeacherRequest,
  person_id: string,
  password_hash: string | null,
): void {
  if (personRow(db, person_id)!.email) throw overtaken("This student has an email address already.");
  const email = checkedStudentEmail(service, parameters.text("student_email"));
  keepForSchool(service, session.personId, person_id);
  replaceWaysIn(service, person_id, { email, passwordHash: password_hash, isGiven: true });
}

/** A list of names, or students of the school. All of them come in, or nobody. */
export function addManyStudents(request: TeacherRequest): AddedStudents {
  const { service, db, parameters, session } = request;
  const row = managedClass(request);
  const ids = parameters.optionalText("student_ids")?.split(STUDENT_SEPARATOR);
  const known = ids && checkedStudents(request, row, ids);
  // Names become people inside the transaction. If the class has no room for them all, those
  // already inserted vanish again.
  db.transaction(() => {
    addStudents(service, row.class_id, known ?? newStudents(request, parameters.text("student_names")));
  });
  return { class: presentClass(service, classRow(db, row.class_id)!, session) };
}

/**
 * Blank entries yield nothing, so "Zoë" between two of them gives one id. Equal names give
 * separate people.
 */
function newStudents({ service }: TeacherRequest, typed: string): string[] {
  const ids = Array.from(namesIn(typed), (name) => newStudent(service, name));
  if (!ids.length) throw refused("Please enter a name.");
  return ids;
}

/** Teachers add whom their school has, and whom they look after already: nobody else's account comes under them. */
function checkedStudents({ db, session }: TeacherRequest, { org_id }: ClassRow, ids: string[]): string[] {
  // One query for all ids; only those it doesn't allow reach the loop. There either check may
  // throw, and an id that passes both is accepted after all.
  const allowed = studentsToBring(db, session.personId, org_id, ids);
  for (const id of ids.filter((one) => !allowed.has(one))) {
    allowStudentOf(db, id, org_id);
    refuseGuest(db, session.personId, org_id);
  }
  return ids;
}

/** Their work stays in the class. */
export function removeStudent(request: TeacherRequest): void {
  // An id that isn't in the class matches no row and is no error.
  const { class_id } = managedClass(request);
  takeStudentOut(request.service, class_id, request.parameters.text("student_id"));
}

/** Their groups and what their family has on paper wait for them: they may come back the same minute. */
export function takeStudentOut({ db, now }: Service, classId: string, personId: string): void {
  // Whoever has left already keeps their first date, and a teacher's membership is never ended
  // here.
  db.run(
    `UPDATE class_member SET leave_date = @now
     WHERE class_id = @classId AND person_id = @personId AND role = 'student' AND leave_date IS NULL`,
    { classId, personId, now: now() },
  );
}

/** A student of the class's school, by the school's own id or by e-mail address. */
export function lookUpStudent(request: TeacherRequest): { student?: SchoolStudent } {
  const { service, db, parameters, session } = request;
  const { org_id } = managedClass(request);
  // A class in no school has no directory: the check is skipped and the reply is empty.
  if (org_id) refuseGuest(db, session.personId, org_id);
  const typed = parameters.text("id_or_email").trim();
  // The same text is tried as an id and as an address, so nobody has to say which they typed.
  const found = org_id && findSchoolStudent(db, org_id, { studentId: typed, email: typed });
  if (!found) return {};
  const isTheirs = managesStudent(db, session.personId, found.person_id);
  return { student: presentSchoolStudent(service, found, isTheirs, isOf(org_id)) };
}
