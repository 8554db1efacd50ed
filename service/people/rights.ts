import { ClassSignInMode } from "../../src/core/records/enums";
import type { Database } from "../database/database";
import { grouped } from "../database/grouped";
import { gone, overtaken } from "../http/errors";
import { allow, type Session } from "../rights";
import { classSettings } from "./class_settings";
import { IS_OPEN_TO_FAMILIES } from "./families/access";
import { isOnlyStudent } from "./only_student";
import { taughtSchools } from "./roles";
import { classRow, personRow } from "./rows";

type Id = string | undefined;

/** Who a person is to a class, a school or another person. The answer for nobody is always no. */

export function isTeacherOf(db: Database, personId: Id, classId: string): boolean {
  return isMember(db, personId, classId, "teacher");
}

export function isStudentOf(db: Database, personId: Id, classId: string): boolean {
  return isMember(db, personId, classId, "student");
}

/** Somebody has let them into the class. With its school, if it has one, they have nothing to do. */
export function isHelperIn(db: Database, personId: string, classId: string): boolean {
  return db.has("SELECT 1 FROM class_helper WHERE class_id = @classId AND person_id = @personId", {
    classId,
    personId,
  });
}

function isMember(db: Database, personId: Id, classId: string, role: "teacher" | "student"): boolean {
  return db.has(
    `SELECT 1 FROM present_member
     WHERE class_id = @classId AND person_id = @personId AND role = @role`,
    { classId, personId, role },
  );
}

/** Only once the teacher has let them in. */
export function isFamilyOf(db: Database, parentId: Id, childId: string): boolean {
  return db.has("SELECT 1 FROM connected_family WHERE parent_id = @parentId AND child_id = @childId", {
    parentId,
    childId,
  });
}

/** Family of a student of the class, as long as the class is open to families. */
export function isFamilyIn(db: Database, parentId: Id, classId: string): boolean {
  return db.has(
    `SELECT 1 FROM connected_family
     JOIN class_student ON person_id = child_id
     JOIN class USING (class_id)
     WHERE parent_id = @parentId AND class_id = @classId
       AND ${IS_OPEN_TO_FAMILIES}`,
    { parentId, classId },
  );
}

/** Family that reads a child's journal in the class, also once the school has archived the child: then they read nothing else. */
export function readsJournalIn(db: Database, parentId: Id, classId: string): boolean {
  return db.has(
    `SELECT 1 FROM family_class JOIN class USING (class_id)
     WHERE parent_id = @parentId AND class_id = @classId AND ${IS_OPEN_TO_FAMILIES}`,
    { parentId, classId },
  );
}

/** Who may have the files of what a student has made in a class, or without a student those of the whole class. */
export function takesHome(db: Database, personId: string, classId: string, studentId?: string): boolean {
  if (managesClass(db, personId, classId)) return true;
  if (!studentId) return false;
  return (
    personId === studentId || (isFamilyOf(db, personId, studentId) && readsJournalIn(db, personId, classId))
  );
}

/** On a device that a whole class shares, anybody could pick anybody's name. */
export function isSharedDevice(db: Database, session: Session | null): boolean {
  return session?.kind === "class" && sharesDevice(db, session.classId);
}

export function sharesDevice(db: Database, classId: string | null): boolean {
  return signInMode(db, classId) === ClassSignInMode.CLASS_CODE_SHARED_DEVICE;
}

/** In other classes students have accounts of their own. */
export function signsInByCode(db: Database, classId: string): boolean {
  return sharesDevice(db, classId) || signInMode(db, classId) === ClassSignInMode.CLASS_CODE_SINGLE_DEVICE;
}

function signInMode(db: Database, classId: string | null): string {
  return classSettings(classRow(db, classId)?.settings ?? "{}").student_sign_in_mode_v2;
}

/**
 * Whether messages may be shown and sent as the person of the session. On a shared device anybody could pick any name,
 * and on no device of a class does picking the name of an adult who learns there open what colleagues and families write.
 */
export function mayHoldMessages(db: Database, session: Session | null): boolean {
  if (!session?.personId) return false;
  return session.kind === "person" || (!isSharedDevice(db, session) && isOnlyStudent(db, session.personId));
}

/** Kivora's own staff, who help schools with everything. */
export function isStaff(db: Database, personId: Id): boolean {
  return hasRole(db, personId, "admin");
}

/** Those of the staff who decide who else belongs to it. */
export function managesStaff(db: Database, personId: Id): boolean {
  return isStaff(db, personId) && hasRole(db, personId, "admin_manager");
}

/** Without them, nobody could give anybody else rights of the staff again. */
export function isLastManager(db: Database, personId: Id): boolean {
  const hasOthers = db.has(
    `SELECT 1 FROM person_role WHERE role = 'admin_manager' AND person_id != @personId
       AND person_id IN (SELECT person_id FROM person_role WHERE role = 'admin')`,
    { personId },
  );
  return managesStaff(db, personId) && !hasOthers;
}

/** An administrator of the school or of its district. */
export function administersSchool(db: Database, personId: Id, orgId: Id | null): boolean {
  if (!orgId) return false;
  return (
    hasRole(db, personId, "org_admin", orgId) ||
    db.has(
      `SELECT 1 FROM org JOIN person_role ON scope_id = district_id
       WHERE org_id = @orgId AND person_id = @personId AND role = 'district_admin'`,
      { orgId, personId },
    ) ||
    // There may be no such school: to everybody else that is one they don't administer.
    (isStaff(db, personId) && db.has("SELECT 1 FROM org WHERE org_id = @orgId", { orgId }))
  );
}

/** Administers the school, is on its list of teachers, or teaches one of its classes. */
export function worksAtSchool(db: Database, personId: Id, orgId: string): boolean {
  return administersSchool(db, personId, orgId) || teachesAtSchool(db, personId, orgId);
}

export function teachesAtSchool(db: Database, personId: Id, orgId: string): boolean {
  return personId !== undefined && taughtSchools(db, personId).some(({ org_id }) => org_id === orgId);
}

export function administersDistrict(db: Database, personId: Id, districtId: string): boolean {
  return hasRole(db, personId, "district_admin", districtId) || isStaff(db, personId);
}

/**
 * Whoever has the address of an account, a link for a new password or a way in of their own has the account. Some people
 * also administer other schools or a whole district, or belong to Kivora's staff: that must not come along.
 */
export function hasRightsOf(db: Database, adminId: string, personId: string): boolean {
  const rights = db.all<{ role: string; scope_id: string }>(
    `SELECT role, scope_id FROM person_role WHERE person_id = @personId
     AND (role IN ('admin', 'support') OR role IN ('org_admin', 'district_admin') AND scope_id != '')`,
    { personId },
  );
  return rights.every(({ role, scope_id }) => {
    if (role === "org_admin") return administersSchool(db, adminId, scope_id);
    return role === "district_admin" ? administersDistrict(db, adminId, scope_id) : managesStaff(db, adminId);
  });
}

/**
 * A school changes the addresses of its own people. Whom others count among theirs, too, changes it themselves: the new
 * one would also open the classes they teach there, and the journals of the children they have there. A class outside of
 * all schools is its teachers' alone, unless nobody learns there but the made-up student.
 */
export function mayReplaceAddress(db: Database, adminId: string, personId: string): boolean {
  const schools = db.all<{ org_id: string | null }>(
    `SELECT scope_id AS org_id FROM person_role WHERE person_id = @personId AND role = 'teacher' AND scope_id != ''
     UNION SELECT org_id FROM class_teacher JOIN class USING (class_id)
       WHERE person_id = @personId AND (org_id IS NOT NULL OR EXISTS (
         SELECT 1 FROM class_student AS student JOIN person USING (person_id)
         WHERE student.class_id = class.class_id AND NOT is_sample))
     UNION SELECT org_id FROM connected_family JOIN org_student ON person_id = child_id
       WHERE parent_id = @personId AND archive_date IS NULL`,
    { personId },
  );
  return (
    hasRightsOf(db, adminId, personId) &&
    (isStaff(db, adminId) || schools.every(({ org_id }) => administersSchool(db, adminId, org_id)))
  );
}

/** An administrator of the class's school. */
export function administersSchoolOf(db: Database, personId: Id, classId: string): boolean {
  const row = classRow(db, classId);
  return row !== undefined && (administersSchool(db, personId, row.org_id) || isStaff(db, personId));
}

/** A teacher of the class or an administrator of its school: they change it and all that is in it. */
export function managesClass(db: Database, personId: Id, classId: string): boolean {
  return isTeacherOf(db, personId, classId) || administersSchoolOf(db, personId, classId);
}

/** Everybody who belongs to the class. What of it they see is for each reply to decide. */
export function seesClass(db: Database, session: Session, classId: string): boolean {
  // Whichever name is picked there: the device of a class reaches no other.
  if (session.kind === "class") return session.classId === classId;
  return (
    isStudentOf(db, session.personId, classId) ||
    isFamilyIn(db, session.personId, classId) ||
    managesClass(db, session.personId, classId)
  );
}

/** Looks after the student: teaches a class that does, or administers their school. */
export function managesStudent(db: Database, personId: Id, studentId: string): boolean {
  return managedStudents(db, personId, [studentId]).has(studentId);
}

/** Those of the students whom somebody looks after. Each of their classes and schools is judged once, however many they are. */
export function managedStudents(db: Database, personId: Id, studentIds: string[]): Set<string> {
  const managed = new Set<string>();
  const judge = (place: string, view: string, manages: typeof managesClass) => {
    const rows = db.all<{ id: string; student: string }>(
      `SELECT ${place} AS id, person_id AS student FROM ${view} WHERE person_id IN (SELECT value FROM json_each(@ids))`,
      { ids: JSON.stringify(studentIds) },
    );
    for (const [id, found] of grouped(rows, (row) => row.id)) {
      const others = found.filter(({ student }) => !managed.has(student));
      if (others.length && manages(db, personId, id)) for (const { student } of others) managed.add(student);
    }
  };
  // Kivora's own staff help wherever the student is.
  judge("class_id", isStaff(db, personId) ? "class_student" : "home_class", managesClass);
  judge("org_id", "home_school", administersSchool);
  return managed;
}

/** The schools that look after somebody. */
export function schoolsOfStudent(db: Database, studentId: string): string[] {
  return db.column("SELECT org_id FROM home_school WHERE person_id = @studentId", { studentId });
}

/**
 * Whether a school's tables show the student to its administrator: also once another school looks after them. What they made
 * there still opens from them.
 */
export function isShownAtSchool(db: Database, adminId: string, orgId: string, studentId: string): boolean {
  return (
    administersSchool(db, adminId, orgId) &&
    db.has("SELECT 1 FROM school_student WHERE org_id = @orgId AND person_id = @studentId", {
      orgId,
      studentId,
    })
  );
}

/**
 * For what a school does with one of its students. An open tab may still list some who have gone to another school. Everybody
 * else is no business of the school.
 */
export function allowStudentOf(
  db: Database,
  studentId: string,
  orgId: string | null,
): asserts orgId is string {
  if (orgId && schoolsOfStudent(db, studentId).includes(orgId)) return;
  const kept = personRow(db, studentId);
  if (orgId && kept && kept.person_id !== studentId && schoolsOfStudent(db, kept.person_id).includes(orgId)) {
    throw overtaken(
      `${kept.display_name} has only one account now.`,
      "A colleague has merged this one with another.",
    );
  }
  allow(
    db.has("SELECT 1 FROM org_student WHERE org_id = @orgId AND person_id = @studentId", {
      orgId,
      studentId,
    }),
  );
  throw overtaken(
    "This student has left your school.",
    "Another school looks after them now. They come back by the join code of a class.",
  );
}

/** What helps a teacher who has somebody in a class that doesn't look after them. */
export function whoLooksAfter(db: Database, studentId: string): string {
  const isAtSchool = db.has(
    "SELECT 1 FROM org_student WHERE person_id = @studentId AND archive_date IS NULL",
    { studentId },
  );
  return isAtSchool
    ? "Their school looks after them. Please ask there."
    : "You look after them once they have entered the join code of your class.";
}

/** Whether the class looks after the student. Only then do families and codes for home come by it. */
export function isHomeClass(db: Database, classId: string, studentId: string): boolean {
  return db.has("SELECT 1 FROM home_class WHERE class_id = @classId AND person_id = @studentId", {
    classId,
    studentId,
  });
}

/** Whoever only has the student in a class, or had, is refused with words: they may see them there. */
export function allowManaging(db: Database, teacherId: string, studentId: string): void {
  if (managesStudent(db, teacherId, studentId)) return;
  const classes = db.all<{ class_id: string; leave_date: number | null }>(
    "SELECT class_id, leave_date FROM class_member WHERE person_id = @studentId AND role = 'student'",
    { studentId },
  );
  const managed = classes.filter(({ class_id }) => managesClass(db, teacherId, class_id));
  allow(managed.length > 0);
  if (managed.every(({ leave_date }) => leave_date !== null)) {
    throw gone("This student isn't in your class any more.", "A colleague may have removed them.");
  }
  throw overtaken("This student's account isn't yours to change.", whoLooksAfter(db, studentId));
}

/** An administrator of a school in which the person teaches or learns. */
export function administersSchoolOfPerson(db: Database, adminId: Id, personId: string): boolean {
  const orgIds = db.column(
    `SELECT scope_id FROM person_role WHERE person_id = @personId AND role = 'teacher' AND scope_id != ''
     UNION SELECT org_id FROM present_member JOIN class USING (class_id)
       WHERE person_id = @personId AND org_id IS NOT NULL`,
    { personId },
  );
  return orgIds.some((orgId) => administersSchool(db, adminId, orgId));
}

/** An administrator of a school that lists a child of theirs. */
export function administersSchoolOfFamily(db: Database, adminId: Id, parentId: string): boolean {
  const orgIds = db.column(
    `SELECT org_id FROM connected_family JOIN org_student ON child_id = person_id
     WHERE parent_id = @parentId AND archive_date IS NULL`,
    { parentId },
  );
  return orgIds.some((orgId) => administersSchool(db, adminId, orgId));
}

function hasRole(db: Database, personId: Id, role: string, scopeId = ""): boolean {
  return db.has(
    "SELECT 1 FROM person_role WHERE person_id = @personId AND role = @role AND scope_id = @scopeId",
    {
      personId,
      role,
      scopeId,
    },
  );
}
