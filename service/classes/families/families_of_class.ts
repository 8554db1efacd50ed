import { FamilyInviteStatus } from "../../../src/core/records/enums";
import type { Database } from "../../database/database";
import { HOLDS, type InvitationRow } from "../../people/families/invitations";

export interface MemberRow {
  student_id: string;
  person_id: string;
  display_name: string;
  email: string | null;
  mobile_number: string | null;
  /** 0 for those whom a teacher still has to let in. */
  approved: number;
}

export interface StudentFamily {
  members: MemberRow[];
  /** Those that nobody has accepted or taken back. */
  invitations: InvitationRow[];
}

/**
 * Of every student of the class, by id, also from the other classes that they are in. Invitations tell how to reach families,
 * so only a class that looks after the student knows those.
 */
export function familiesOfClass(db: Database, classId: string): Map<string, StudentFamily> {
  const students = db.all<{ person_id: string }>(
    `SELECT person_id FROM class_student WHERE class_id = @classId`,
    {
      classId,
    },
  );
  const families = new Map<string, StudentFamily>(
    students.map(({ person_id }) => [person_id, { members: [], invitations: [] }]),
  );
  const members = db.all<MemberRow>(
    `SELECT child_id AS student_id, person.person_id, display_name, email, mobile_number, approved
     FROM class_student JOIN family ON child_id = class_student.person_id
     JOIN person ON person.person_id = parent_id
     WHERE class_student.class_id = @classId ORDER BY family.create_date, display_name`,
    { classId },
  );
  for (const member of members) families.get(member.student_id)!.members.push(member);
  const invitations = db.all<InvitationRow>(
    `SELECT family_invite.* FROM home_class JOIN family_invite ON student_id = person_id
     WHERE home_class.class_id = @classId AND status IN (@pending, @declined, @undelivered) AND ${HOLDS}
     ORDER BY create_date`,
    {
      classId,
      pending: FamilyInviteStatus.PENDING,
      declined: FamilyInviteStatus.INVITE_DECLINED,
      undelivered: FamilyInviteStatus.FAILED_TO_DELIVER,
    },
  );
  for (const invitation of invitations) families.get(invitation.student_id)!.invitations.push(invitation);
  return families;
}

export const isConnected = ({ approved }: MemberRow) => approved === 1;

export const isOpen = ({ status }: InvitationRow) => status === FamilyInviteStatus.PENDING;
