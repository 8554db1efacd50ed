/*
 * Changes where somebody teaches or learns: the limit on classes, the place at a school,
 * membership of a class, and the school's id for a student. A handler first resolves the person
 * and, where needed, the school or class. It then checks that the change fits, makes it, and notes
 * a deed last. A refusal is thrown, so a refused change leaves no deed behind. The class changes
 * themselves are left to the functions that the rest of the service uses.
 */
import { takeTeacherOut } from "../../schools/people/teacher_accounts";
import { addTeacher } from "../../classes/settings/coteachers";
import { refuseTakenId } from "../../classes/students/directory";
import { noteDeed } from "../../core/deeds";
import type { Database } from "../../database/database";
import { gone, overtaken, refused } from "../../http/errors";
import { letIn } from "../../people/families/requests";
import {
  hasProvenAddress,
  isListed,
  isTeacher,
  listTeacher,
  UNPROVEN_ADDRESS,
} from "../../people/listed_teachers";
import { addStudent } from "../../people/membership";
import { changePersonSettings } from "../../people/person_settings";
import { orgRow, personRow, type OrgRow } from "../../people/rows";
import { requestedClass } from "../../people/requested_class";
import { isTeacherOf } from "../../people/rights";
import { rolesOf } from "../../people/roles";
import type { StaffRequest } from "../rights";
import { requestedPerson } from "./requested_person";

/** Where somebody teaches and learns. */

export function setMostClasses(request: StaffRequest): void {
  const { person_id } = requestedPerson(request);
  const most = request.parameters.number("max_active_classes");
  // Zero passes and allows no active class. A missing number, -1 and 2.5 are refused before
  // anything is stored.
  if (most === undefined || !Number.isInteger(most) || most < 0) {
    throw refused("Please enter a number of classes.");
  }
  changePersonSettings(request.db, person_id, { max_active_classes: most });
  noteDeed(request, person_id, `may have ${most} active classes`);
}

/**
 * Other handlers may read the school from a parameter of another name. Spaces around a pasted id
 * are dropped.
 */
export function requestedSchool({ db, parameters }: StaffRequest, name = "org_id"): OrgRow {
  const school = orgRow(db, parameters.text(name).trim());
  if (!school) throw gone("There is no school with this id.");
  return school;
}

export function transferTeacher(request: StaffRequest): void {
  const { service, db, session } = request;
  const teacher = requestedPerson(request);
  const { person_id, display_name } = teacher;
  const { org_id, name } = requestedSchool(request);
  // Both checks come before the listing, so nobody lands among a school's teachers without being a
  // teacher and having a proven address.
  if (!isTeacher(db, person_id)) throw overtaken("This person is no teacher.");
  if (!hasProvenAddress(db, teacher)) throw overtaken(...UNPROVEN_ADDRESS);
  listTeacher(db, org_id, person_id);
  noteDeed(request, person_id, `teaches at ${org_id}`);
  // Goes to the member of staff who is signed in, not to the teacher or the school.
  service.outbox.send({
    to: personRow(db, session.personId)!.email!,
    subject: `${display_name} now teaches at ${name}`,
    text: "The school's administrators find the account in their list of teachers.",
  });
}

/** Where nobody else teaches a class, an administrator of the school takes it over, not whoever helps. */
export function removeFromSchool(request: StaffRequest): void {
  const { service, db, session } = request;
  const { person_id: teacherId } = requestedPerson(request);
  const { org_id: orgId } = requestedSchool(request);
  // Asked first, so that no deed is noted for somebody who wasn't listed at this school.
  if (!isListed(db, orgId, teacherId)) throw overtaken("This person doesn't teach at the school.");
  // The signed-in member of staff is handed over as the one acting in the administrator's place.
  takeTeacherOut(service, { orgId, teacherId, adminId: session.personId });
  noteDeed(request, teacherId, `no longer teaches at ${orgId}`);
}

/**
 * Each role has its own precondition: teachers and students must be known as such, and a parent
 * must be waiting for a child in the class. An unknown role is refused, and the deed is noted
 * after the branch has succeeded.
 */
export function addToClass(request: StaffRequest): void {
  const { service, db, parameters } = request;
  const { person_id, org_person_id, display_name } = requestedPerson(request, "user_id");
  const { class_id, org_id } = requestedClass(request);
  const role = parameters.text("role");
  if (role === "teacher") {
    // Comes before the question whether they may teach, so a teacher of the class gets the fitting
    // message.
    if (isTeacherOf(db, person_id, class_id)) throw overtaken("They teach this class already.");
    if (!isKnownToTeach(db, person_id)) {
      throw overtaken(
        `${display_name} is no teacher.`,
        "Please check that the right account is open. If it is, a teacher of the class can invite them.",
      );
    }
    addTeacher(service, class_id, person_id);
  } else if (role === "student") {
    if (!isKnownToLearn(db, person_id)) {
      throw overtaken(
        `${display_name} is no student.`,
        "Please check that the right account is open. If it is, they can come in by the join code of the class.",
      );
    }
    // Matters only where the class belongs to a school and the student has an id there. It must
    // run before the student is added, or two students of a school could share an id.
    if (org_id && org_person_id) refuseTakenId(db, org_id, org_person_id, person_id);
    addStudent(service, class_id, person_id);
  } else if (role === "parent") {
    letFamilyIn(request, person_id, class_id);
  } else {
    throw refused("There is no such role in a class.");
  }
  noteDeed(request, person_id, `${role} of ${class_id}`);
}

/**
 * A child's account among the teachers would open all journals of the class. Whoever works for a school or for Kivora may teach,
 * and whoever has done so by invitation may come back: that alone isn't kept with their account.
 */
function isKnownToTeach(db: Database, personId: string): boolean {
  // One role beyond student and parent is enough, such as that of a school's administrator.
  // Otherwise a past as a teacher counts, unless the same account was ever a student: a row for
  // each role means no.
  return (
    rolesOf(db, personId).some((role) => role !== "student" && role !== "parent") ||
    (wasEver(db, personId, "teacher") && !wasEver(db, personId, "student"))
  );
}

function isKnownToLearn(db: Database, personId: string): boolean {
  return rolesOf(db, personId).includes("student") || wasEver(db, personId, "student");
}

/** In any class, also in one that they have left. */
function wasEver(db: Database, personId: string, role: "teacher" | "student"): boolean {
  // Asks nothing about the leave date, which is why memberships that have ended count too.
  return db.has("SELECT 1 FROM class_member WHERE person_id = @personId AND role = @role", {
    personId,
    role,
  });
}

/** Families belong to a class through a child. So they must have said which one it is. */
function letFamilyIn({ service, db }: StaffRequest, parentId: string, classId: string): void {
  // Finds the requests not yet approved whose child is a student of this very class. A request for
  // a child in another class doesn't count.
  const children = db.all<{ child_id: string }>(
    `SELECT child_id FROM family JOIN class_student ON person_id = child_id
     WHERE parent_id = @parentId AND approved = 0 AND class_id = @classId`,
    { parentId, classId },
  );
  if (!children.length) {
    throw overtaken(
      "This person waits for no student of the class.",
      "Families join through a student. Please have the teacher invite them.",
    );
  }
  // Somebody who waits for two children in the class is let in for both.
  for (const { child_id } of children) letIn(service, { classId, parentId, studentId: child_id });
}

/** The number by which a school knows a student. */
export function removeSchoolId(request: StaffRequest): void {
  const { db, parameters } = request;
  const { person_id } = requestedPerson(request, "student_id");
  const { org_id } = requestedSchool(request);
  // One statement checks and changes: the id must match and the student must belong to the school.
  // If either fails, no row changes and the count is 0, so an id is never removed on behalf of
  // another school.
  const changed = db.run(
    `UPDATE person SET org_person_id = NULL WHERE person_id = @person_id AND org_person_id = @id
     AND person_id IN (SELECT person_id FROM org_student WHERE org_id = @org_id)`,
    { person_id, org_id, id: parameters.text("org_person_id").trim() },
  );
  if (!changed) throw overtaken("The school knows this student by no such id.");
  noteDeed(request, person_id, `id at ${org_id} removed`);
}
