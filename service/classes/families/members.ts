/*
 * Shows who belongs to the families of students and ends such connections. Reading has two ways:
 * parentInfo sorts a whole class into lists for its settings, and familyOfStudent gives one
 * student's family as a single list. Both shape their rows with the same small functions, which
 * decide what is told about a person. Ending has three ways, for teachers, for family members
 * themselves and for schools or staff; each finds out who may do it in its own manner, then leaves
 * the work to disconnectFamily.
 */
import { FamilyInviteStatus } from "../../../src/core/records/enums";
import type { ClassParentInfo } from "../../../src/core/records/family";
import type { StudentFamilyMember } from "../../../src/core/records/class_info";
import { noteDeed } from "../../core/deeds";
import type { Database } from "../../database/database";
import type { ApiRequest } from "../../http/api";
import { gone } from "../../http/errors";
import { allow, type PersonSession } from "../../rights";
import { disconnectFamily, HOLDS, type InvitationRow } from "../../people/families/invitations";
import { presentStudents } from "../../people/present_class";
import { list } from "../../http/record_list";
import { managedClass } from "../../people/requested_class";
import {
  administersSchool,
  allowManaging,
  isHomeClass,
  isStaff,
  schoolsOfStudent,
} from "../../people/rights";
import { personRow } from "../../people/rows";
import { familiesOfClass, isConnected, isOpen, type MemberRow } from "./families_of_class";

/** The families of a class, for its settings. */
export function parentInfo(request: ApiRequest<PersonSession>): ClassParentInfo {
  const { class_id } = managedClass(request);
  const families = familiesOfClass(request.db, class_id);
  const students = presentStudents(request.service, class_id, false).map((student) => {
    // Every student of the class has an entry, even without any family, so this relies on both
    // calls getting the same class.
    const { members, invitations } = families.get(student.person_id)!;
    // Anybody can make a class for a child to join, which must not tell how to reach the family.
    const present = isHomeClass(request.db, class_id, student.person_id) ? presentMember : nameOnly;
    const connected = members.filter(isConnected).map(present);
    // First those who wait for approval, then open invitations. Declined and undelivered ones are
    // left out, so a student who has nothing else counts as having no family.
    const pending = [
      ...members.filter((member) => !isConnected(member)).map(present),
      ...invitations.filter(isOpen).map(presentInvited),
    ];
    const { person_id, display_name, profile_photo_url } = student;
    return { student: { person_id, display_name, profile_photo_url }, connected, pending };
  });
  // The first two lists can overlap, the third can't overlap with them. A student with one
  // connected member and one open invitation is in the first list with the member, and in the
  // second with the invitation and has_connected_family true.
  return {
    students_with_parents: list(
      students
        .filter(({ connected }) => connected.length)
        .map(({ student, connected }) => ({ ...student, parents: list(connected) })),
    ),
    students_with_pending_parents: list(
      students
        .filter(({ pending }) => pending.length)
        .map(({ student, connected, pending }) => ({
          ...student,
          has_connected_family: connected.length > 0,
          parents: list(pending),
        })),
    ),
    students_without_parents: list(
      students
        .filter(({ connected, pending }) => !connected.length && !pending.length)
        .map(({ student }) => ({ ...student, parents: list<StudentFamilyMember>([]) })),
    ),
  };
}

/**
 * Tells the mail address but not the mobile number. A null address becomes undefined, which JSON
 * leaves out.
 */
function presentMember({ person_id, display_name, email }: MemberRow): StudentFamilyMember {
  return { person_id, display_name, email: email ?? undefined };
}

/**
 * For classes that aren't the student's home class: there is no field here for an address, not
 * even an empty one.
 */
function nameOnly({ person_id, display_name }: MemberRow): StudentFamilyMember {
  return { person_id, display_name };
}

/**
 * Nobody has accepted yet, so there is no person_id and no name: the contact stands in for the
 * name, and the invitation's id tells the entry apart from a member.
 */
function presentInvited({ family_invite_id, contact }: InvitationRow): StudentFamilyMember {
  return { family_invite_id, display_name: contact, invite_contact_info: contact };
}

/** Who has access to a student's journal, and who is invited to it. */
export function familyOfStudent(db: Database, studentId: string): StudentFamilyMember[] {
  // Checks no rights, so callers must do that before they pass the result on. The query reads all
  // columns of person; presentMember picks the few that may leave.
  const members = db.all<MemberRow>(
    `SELECT child_id AS student_id, person.* FROM connected_family JOIN person ON person_id = parent_id
     WHERE child_id = @studentId ORDER BY connected_family.create_date, display_name`,
    { studentId },
  );
  const invitations = db.all<InvitationRow>(
    `SELECT * FROM family_invite WHERE student_id = @studentId AND status = @pending AND ${HOLDS}
     ORDER BY create_date`,
    { studentId, pending: FamilyInviteStatus.PENDING },
  );
  return [...members.map(presentMember), ...invitations.map(presentInvited)];
}

/** For those who look after the student. */
export function removeParent({ service, db, parameters, session }: ApiRequest<PersonSession>): void {
  const studentId = parameters.text("student_id");
  // Must come before the change: the ids are from the request and prove nothing by themselves.
  allowManaging(db, session.personId, studentId);
  const parentId = parameters.text("parent_id");
  // They may have deleted their account a moment ago.
  if (personRow(db, parentId)) disconnectFamily(service, parentId, studentId, FamilyInviteStatus.REVOKED);
}

/** The family member leaves. Their teachers see that they did, and can invite them again. */
export function leaveChild({ service, parameters, session }: ApiRequest<PersonSession>): void {
  // The parent is the session's own person and not a parameter, so people can only take themselves
  // out. INVITE_DECLINED marks that they left, where the other two ways pass REVOKED.
  disconnectFamily(
    service,
    session.personId,
    parameters.text("child_id"),
    FamilyInviteStatus.INVITE_DECLINED,
  );
}

/** For schools, and for Kivora's staff, who help families without one, too. */
export function removeChild(request: ApiRequest<PersonSession>): void {
  const { service, db, parameters, session } = request;
  const [parentId, childId] = [parameters.text("parent_id"), parameters.text("child_id")];
  const isHelper = isStaff(db, session.personId);
  const schools = schoolsOfStudent(db, childId);
  // One school of the child that the person administers is enough. For a child without a school
  // the list is empty and some gives false, so only staff get past.
  allow(isHelper || schools.some((orgId) => administersSchool(db, session.personId, orgId)));
  // Asked after the rights, so that others can't find out who belongs to whom. It doesn't look at
  // approved, so a family member who still waits can be removed as well.
  const isInAccount = db.has("SELECT 1 FROM family WHERE parent_id = @parentId AND child_id = @childId", {
    parentId,
    childId,
  });
  if (!isInAccount) throw gone("This child isn't in the family's account.");
  disconnectFamily(service, parentId, childId, FamilyInviteStatus.REVOKED);
  // Only what staff do is noted, and only once the connection has ended.
  if (isHelper) noteDeed(request, parentId, `no longer family of ${childId}`);
}
