import { randomBytes } from "node:crypto";
import { FamilyInviteStatus } from "../../../src/core/records/enums";
import type { Database } from "../../database/database";
import type { Tables } from "../../database/tables";
import { gone, refused } from "../../http/errors";
import { newId } from "../../ids";
import type { Service } from "../../service";
import { giverOf, isStillGiven } from "../given";
import { isFamilyOf, isTeacherOf, managesClass } from "../rights";
import { classRow, personRow, type PersonRow } from "../rows";
import { childName, childNames } from "./child_names";
import { askTeachers } from "./requests";
import { isStudentsAccount, studentsAccountRefused } from "./students_account";

const { PENDING, REVOKED, FAILED_TO_DELIVER } = FamilyInviteStatus;
const ACCEPTED: FamilyInviteStatus[] = [
  FamilyInviteStatus.NEW_ACCOUNT_COMPLETED,
  FamilyInviteStatus.EXISTING_ACCOUNT_LINKED,
  FamilyInviteStatus.DUPLICATE_ACCOUNT_LINKED,
];

export type InvitationRow = Tables["family_invite"] & { token: string; status: FamilyInviteStatus };

/**
 * The running class by which an invitation holds: the one whose teacher sent it, as long as it looks after the student, or another
 * of its school to which they have gone since. One where they had been all along is none of that: its teacher hasn't invited
 * anybody, and whoever has may have taken them out because the mail went to the wrong address. With the inviting class it ends:
 * next year's teachers invite families anew, which they can't while last year's mail counts.
 */
const PRESENT_CLASS = `(
  SELECT class_id FROM home_class JOIN class_student USING (class_id, person_id) JOIN class AS present USING (class_id)
  WHERE person_id = student_id AND archive_date IS NULL AND (class_id = family_invite.class_id
    OR join_date > family_invite.create_date
      AND org_id = (SELECT org_id FROM class AS inviting
        WHERE inviting.class_id = family_invite.class_id AND inviting.archive_date IS NULL))
  ORDER BY class_id = family_invite.class_id DESC, join_date DESC LIMIT 1)`;

export const HOLDS = `(${isStillGiven("family_invite")} AND ${PRESENT_CLASS} IS NOT NULL)`;

/** By what teachers know, or what families hold. An invitation that has ended reads as revoked. */
export function findInvitation(
  db: Database,
  key: "family_invite_id" | "token",
  value: string,
): InvitationRow | undefined {
  const found = db.get<InvitationRow & { holds: number; present_class: string | null }>(
    `SELECT *, ${HOLDS} AS holds, ${PRESENT_CLASS} AS present_class FROM family_invite WHERE ${key} = @value`,
    { value },
  );
  if (!found) return undefined;
  const { holds, present_class, ...row } = found;
  const status = row.status === PENDING && !holds ? REVOKED : row.status;
  return { ...row, class_id: present_class ?? row.class_id, status };
}

/**
 * The invitation from which somebody has gone to get a new password, as long as it is open. Anybody can ask for the mail to
 * anybody's account, so it has to be one that was sent to the same address.
 */
export function openInvitationTo(
  db: Database,
  { email }: PersonRow,
  token: string | undefined,
): string | undefined {
  const invitation = token && email ? findInvitation(db, "token", token) : undefined;
  return invitation?.status === PENDING && invitation.contact_key === contactKey(email!) ? token : undefined;
}

export function isAccepted({ status }: Pick<InvitationRow, "status">): boolean {
  return ACCEPTED.includes(status);
}

/** Addresses are alike whatever their case, numbers whatever their signs. */
export function contactKey(contact: string): string {
  return contact.includes("@") ? contact.toLowerCase() : contact.replace(/\D/g, "");
}

export function newInvitationToken(): string {
  return randomBytes(24).toString("hex");
}

/** Stands in mails alone, so that nobody else ends what others have sent to the same address. */
export function declineAllProof(
  { secrets }: Pick<Service, "secrets">,
  { contact_key }: Pick<InvitationRow, "contact_key">,
): string {
  return secrets.sign(`decline all ${contact_key}`);
}

/** As the invitation calls the child, and the page behind it. */
export function invitedChild(
  db: Database,
  { class_id, student_id }: Pick<InvitationRow, "class_id" | "student_id">,
): string {
  return childName(db, class_id, student_id, "first_name");
}

type Addressed = Pick<InvitationRow, "student_id" | "contact" | "contact_key">;

/**
 * Sends what a teacher invites families of the class with, new invitations or earlier ones once more. A whole class may be
 * invited at once, so what they have in common is asked once.
 */
export function invitationSender(
  service: Service,
  teacherId: string,
  class_id: string,
): (invitation: Addressed & Partial<InvitationRow>) => InvitationRow {
  const { db, now, outbox, pageOrigin } = service;
  const names = childNames(db, class_id, "first_name");
  const { class_name } = classRow(db, class_id)!;
  const { display_name } = personRow(db, teacherId)!;
  const isOfClass = managesClass(db, teacherId, class_id);
  const giver = isOfClass ? giverOf(db, teacherId, class_id) : null;
  return ({
    student_id,
    contact,
    contact_key,
    inviter_id = null,
    family_invite_id = newId("invite"),
    token = newInvitationToken(),
  }) => {
    const sent: InvitationRow = {
      student_id,
      class_id,
      contact,
      contact_key,
      // Who has the student in another class may send it again. It stays whose it was, or becomes the class's own where it went
      // along with the student.
      inviter_id: isOfClass ? giver : inviter_id && isTeacherOf(db, inviter_id, class_id) ? inviter_id : null,
      family_member_id: null,
      family_invite_id,
      token,
      // Sent again, it also holds for somebody who was removed since the first time.
      create_date: now(),
      // No mail server answers for this ending: it is kept for trying out what happens then.
      status: /\.invalid$/i.test(contact) ? FAILED_TO_DELIVER : PENDING,
    };
    db.put("family_invite", { ...sent });
    if (sent.status !== PENDING) return sent;
    const name = childName(db, class_id, student_id, "first_name", names);
    const link = `${pageOrigin}/#/family_invite/${token}`;
    outbox.sendSparingly({
      to: contact,
      subject: `${display_name} invites you to ${name}'s journal`,
      text:
        `See what ${name} makes in ${class_name}, and be the first to like it.\n` +
        "To accept the invitation, follow this link:",
      link,
      below:
        `You don't want to see this journal? Decline: ${link}/decline\n` +
        `You don't want any of the open invitations to this address? Decline all: ${link}/decline/${declineAllProof(service, sent)}`,
    });
    return sent;
  };
}

/** Each invitation connects one person, at once: the teacher has chosen them. Answers whether a teacher still has to approve. */
export function acceptInvitation(
  service: Service,
  token: string,
  parentId: string,
  isNewAccount: boolean,
): boolean {
  const { db, now } = service;
  const invitation = findInvitation(db, "token", token);
  if (!invitation || invitation.status === REVOKED) {
    throw gone("This invitation is not valid", "Please ask the teacher for a new one.");
  }
  const { family_invite_id, student_id, class_id } = invitation;
  // The same person opens the link once more.
  if (isAccepted(invitation) && invitation.family_member_id === parentId) {
    return !isFamilyOf(db, parentId, student_id);
  }
  const removals = db.column(
    `SELECT parent_id FROM removed_family WHERE child_id = @student_id AND remove_date >= @sent AND (
       parent_id = @parentId OR remove_date <= (SELECT create_date FROM person WHERE person_id = @parentId))`,
    { parentId, student_id, sent: invitation.create_date },
  );
  const wasRemoved = removals.includes(parentId);
  if (invitation.status !== PENDING || student_id === parentId || wasRemoved) {
    throw refused(
      "This invitation can't be used",
      wasRemoved
        ? "The family's access has changed since it was sent. Please ask the teacher to send it again."
        : "It has been answered, or it is for somebody else. Please ask the teacher for one of your own.",
    );
  }
  if (isStudentsAccount(db, parentId, { isInvited: true })) throw studentsAccountRefused();
  const { NEW_ACCOUNT_COMPLETED, EXISTING_ACCOUNT_LINKED } = FamilyInviteStatus;
  // An account from after a removal may be another one of whoever was removed, or somebody else's who was invited, too.
  const isFamily = isFamilyOf(db, parentId, student_id);
  const approved = !removals.length || isFamily;
  db.transaction(() => {
    // Whoever is family keeps their first date: it says which journals of former classes are theirs.
    if (!isFamily)
      db.put("family", { parent_id: parentId, child_id: student_id, approved, create_date: now() });
    db.change("family_invite", {
      family_invite_id,
      family_member_id: parentId,
      status: isNewAccount ? NEW_ACCOUNT_COMPLETED : EXISTING_ACCOUNT_LINKED,
    });
  });
  if (!approved) askTeachers(service, { parentId, studentId: student_id, classId: class_id });
  return !approved;
}

/**
 * Ends what connects a family member with a student, and the link through which they came. Whoever was removed may still
 * have another one, or the student's code on paper, which lets in at once: these end, too, and the next handout has a new
 * code.
 */
export function disconnectFamily(
  { db, now }: Service,
  parentId: string,
  studentId: string,
  status: "revoked" | "invite_declined",
): void {
  db.transaction(() => {
    db.remove("family", { parent_id: parentId, child_id: studentId });
    db.run(
      "UPDATE family_invite SET status = @status WHERE family_member_id = @parentId AND student_id = @studentId",
      { status, parentId, studentId },
    );
    if (status !== REVOKED) return;
    db.put("removed_family", { parent_id: parentId, child_id: studentId, remove_date: now() });
    db.run(
      `DELETE FROM class_code WHERE kind = 'family' AND person_id = @studentId
       AND class_id IN (SELECT class_id FROM class_member WHERE person_id = @studentId)`,
      { studentId },
    );
  });
}
