import type { Database } from "../database/database";
import type { GraphqlContext } from "../graphql/schema";
import { classSettings } from "../school/class_settings";
import {
  administersSchoolOfPerson,
  isFamilyOf,
  isStudentOf,
  isTeacherOf,
  managesStudent,
} from "../school/rights";

/** People may be looked up by those who teach or administer them, by their family, and by people of their classes. */
export function mayLookUp({ db, session }: GraphqlContext, personId: string): boolean {
  const mine = session.personId;
  return (
    mine === personId ||
    isFamilyOf(db, mine, personId) ||
    isFamilyOf(db, personId, mine ?? "") ||
    managesStudent(db, mine, personId) ||
    administersSchoolOfPerson(db, mine, personId) ||
    messageTypes(db, mine, personId).length > 0 ||
    // The devices of a class show its students and teachers, not the families of others.
    (session.kind === "class" &&
      (isStudentOf(db, personId, session.classId) || isTeacherOf(db, personId, session.classId)))
  );
}

interface SharedClass {
  my_role: "teacher" | "student" | "family";
  their_role: "teacher" | "student" | "family";
  settings: string;
}

const ROLES_IN_CLASSES = `
  SELECT class_id, person_id, role FROM class_member WHERE leave_date IS NULL
  UNION SELECT class_id, parent_id, 'family' FROM family
    JOIN class_member ON person_id = child_id AND role = 'student' AND leave_date IS NULL WHERE approved = 1`;

/** Teachers write to everybody in their classes; students and families write to the teachers. */
export function messageTypes(db: Database, senderId: string | undefined, receiverId: string): string[] {
  if (!senderId || senderId === receiverId) return [];
  const shared = db.all<SharedClass>(
    `SELECT mine.role AS my_role, theirs.role AS their_role, settings
     FROM (SELECT * FROM (${ROLES_IN_CLASSES}) WHERE person_id = @senderId) AS mine
     JOIN (SELECT * FROM (${ROLES_IN_CLASSES}) WHERE person_id = @receiverId) AS theirs USING (class_id)
     JOIN class USING (class_id) WHERE archive_date IS NULL`,
    { senderId, receiverId },
  );
  if (shared.some(({ my_role }) => my_role === "teacher")) return ["CONVERSATION", "ANNOUNCEMENT"];
  const mayWrite = shared.some(
    ({ my_role, their_role, settings }) =>
      their_role === "teacher" &&
      (my_role === "student" || classSettings(settings).families_can_msg_enum === "CLASS_TEACHERS"),
  );
  return mayWrite ? ["CONVERSATION"] : [];
}
