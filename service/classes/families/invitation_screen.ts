/*
 * Answers the invitation screen of a class: it shows who is connected or invited, creates
 * invitations, sends them again and revokes them. Creating starts from familiesOfClass, which is
 * read once for a request and then kept up to date in memory while invite goes through the
 * contacts. Sending again and revoking start from a single invitation instead, and check the
 * rights to its student. Sending goes through invitationSender in both cases, and
 * presentInvitation shapes what the screen gets back.
 */
import { FamilyInviteStatus, InviteFamilyCreateError } from "../../../src/core/records/enums";
import {
  FAMILY_EMAIL,
  FAMILY_NUMBER,
  MOST_FAMILY_MEMBERS,
  type FamilyInvite,
  type FamilyInviteResults,
  type FamilyInvitesOfClass,
} from "../../../src/core/records/family";
import type { Database } from "../../database/database";
import type { ApiRequest } from "../../http/api";
import { gone, refused } from "../../http/errors";
import type { PersonSession } from "../../rights";
import { familySignupUrl } from "../../people/class_codes";
import {
  contactKey,
  findInvitation,
  invitationSender,
  isAccepted,
  type InvitationRow,
} from "../../people/families/invitations";
import { personRow, type ClassRow } from "../../people/rows";
import { managedClass, runningClass } from "../../people/requested_class";
import { allowManaging, isHomeClass } from "../../people/rights";
import { familiesOfClass, isConnected, isOpen, type StudentFamily } from "./families_of_class";

/** What teachers do on the invitation screen of their class. */

export function invitingClass(request: ApiRequest<PersonSession>): ClassRow {
  return runningClass(request, "Please invite families from their present class.");
}

/** Empty where there is nothing to share: who has typed addresses reads why once they send them. */
export function inviteLink(request: ApiRequest<PersonSession>): { invite_url: string } {
  const { class_id, archive_date } = managedClass(request);
  // An archived class has a date here and gets the empty address.
  return { invite_url: archive_date === null ? familySignupUrl(request.service, class_id) : "" };
}

/**
 * Connected members and invitations share one list for each student. Members get the status
 * ALREADY_CONNECTED, while invitations keep their own, so declined and undelivered ones show as
 * such. Those who wait for approval are left out. A student without family still has an entry,
 * with an empty list.
 */
export function invitesOfClass(request: ApiRequest<PersonSession>): FamilyInvitesOfClass {
  const families = [...familiesOfClass(request.db, managedClass(request).class_id)];
  return {
    connected_family_members: Object.fromEntries(
      families.map(([studentId, { members, invitations }]) => [
        studentId,
        [
          ...members.filter(isConnected).map(({ person_id, display_name }) => ({
            family_member_id: person_id,
            name_or_contact_info: display_name,
            status: InviteFamilyCreateError.ALREADY_CONNECTED,
          })),
          ...invitations.map(presentInvitation),
        ],
      ]),
    ),
  };
}

function presentInvitation({ family_invite_id, contact, status }: InvitationRow): FamilyInvite {
  return { family_invite_id, name_or_contact_info: contact, status };
}

/** Each contact is answered by itself: one that can't be invited keeps no other from its invitation. */
export function createInvites(request: ApiRequest<PersonSession>): FamilyInviteResults {
  const { service, db, parameters, session } = request;
  const classId = invitingClass(request).class_id;
  const wanted = parameters.record("invites_json");
  if (!wanted) throw refused("Nobody was invited.");
  return db.transaction(() => {
    // Read inside the transaction and shared by all contacts of the request, so that each check
    // sees the invitations made just before it.
    const families = familiesOfClass(db, classId);
    const send = invitationSender(service, session.personId, classId);
    return Object.fromEntries(
      Object.entries(wanted).map(([studentId, contacts]) => [
        studentId,
        Object.fromEntries(
          [contacts].flat().map((contact) => {
            // The text as typed is also the key of the answer, by which the screen can match
            // results to what was entered. A student may come with one contact or a list of them;
            // flat makes both a list.
            const typed = String(contact);
            const invited = { class_id: classId, student_id: studentId, contact: typed };
            return [typed, invite(db, invited, families.get(studentId), send)];
          }),
        ),
      ]),
    );
  });
}

/**
 * Returns its refusals instead of throwing them, because a throw would end the transaction for the
 * other contacts too. The checks build on each other: first the student, then the form of the
 * contact, then who is known already, and last the limit.
 */
function invite(
  db: Database,
  invited: Pick<InvitationRow, "class_id" | "student_id" | "contact">,
  family: StudentFamily | undefined,
  send: ReturnType<typeof invitationSender>,
): FamilyInvite | { error: InviteFamilyCreateError } {
  const { student_id, contact } = invited;
  if (!family) return { error: InviteFamilyCreateError.STUDENT_NOT_IN_CLASS };
  // familiesOfClass fills in invitations only for students whose home class this is. Without this
  // check, the search for an earlier invitation and the count below would work on an empty list.
  if (!isHomeClass(db, invited.class_id, student_id)) {
    return { error: InviteFamilyCreateError.LOOKED_AFTER_ELSEWHERE };
  }
  // Phone numbers pass as well as mail addresses. A contact of 254 characters is accepted, one of
  // 255 is not.
  if (!(FAMILY_EMAIL.test(contact) || FAMILY_NUMBER.test(contact)) || contact.length > 254) {
    return { error: InviteFamilyCreateError.NOT_AN_EMAIL_ADDRESS };
  }
  const contact_key = contactKey(contact);
  // Compares by contactKey, not by the text as typed, and skips contacts that are null or empty.
  const isTheirs = (...known: (string | null | undefined)[]) =>
    known.some((text) => text && contactKey(text) === contact_key);
  if (isTheirs(personRow(db, student_id)!.email)) {
    return { error: InviteFamilyCreateError.STUDENT_CANNOT_BE_THEIR_OWN_FAMILY_MEMBER };
  }
  const { members, invitations } = family;
  const connected = members.filter(isConnected);
  // Looks at connected members only, so somebody who still waits for approval can be invited.
  if (connected.some(({ email, mobile_number }) => isTheirs(email, mobile_number))) {
    return { error: InviteFamilyCreateError.ALREADY_CONNECTED };
  }
  // An open invitation to the same contact is refused; a declined or undelivered one is taken up
  // again below.
  const earlier = invitations.find((invitation) => invitation.contact_key === contact_key);
  if (earlier && isOpen(earlier)) return { error: InviteFamilyCreateError.ALREADY_INVITED };
  // Counts connected members and open invitations. Declined and undelivered ones take no place, so
  // renewing one needs a free place like a new one. Were the limit 10, then 8 connected and 1 open
  // make 9 and one more passes, but the next finds 10 and is refused.
  if (connected.length + invitations.filter(isOpen).length >= MOST_FAMILY_MEMBERS) {
    return { error: InviteFamilyCreateError.MAX_FAMILY_MEMBERS_REACHED };
  }
  // The order of the spreads matters: an earlier invitation gives its id and other fields, then
  // the class and the contact of this request replace the old ones. Without an earlier one, the
  // first spread adds nothing.
  const sent = send({ ...earlier, ...invited, contact_key });
  // Replaces the earlier invitation with the sent one, so that the next contact in the same
  // request is checked against it and counted with it.
  family.invitations = [...invitations.filter((invitation) => invitation !== earlier), sent];
  return presentInvitation(sent);
}

/** A declined or undelivered invitation holds again. */
export function resendInvite(request: ApiRequest<PersonSession>): FamilyInvite {
  const invitation = managedInvitation(request);
  if (isAccepted(invitation) || invitation.status === FamilyInviteStatus.REVOKED) {
    throw refused("This invitation can't be sent again.", "It has been accepted or deleted.");
  }
  const { service, session } = request;
  // Uses the class stored with the invitation, as the request names none, and the person who sends
  // it now.
  return presentInvitation(invitationSender(service, session.personId, invitation.class_id)(invitation));
}

/** Its link opens nothing any more. */
export function revokeInvite(request: ApiRequest<PersonSession>): void {
  const invitation = managedInvitation(request);
  if (isAccepted(invitation)) {
    throw refused("This invitation has been accepted.", "To end the access, remove the family member.");
  }
  // The row stays and only its status changes, which is how resendInvite can tell that it was
  // deleted.
  revoke(request.db, invitation);
}

function revoke(db: Database, { family_invite_id }: InvitationRow): void {
  db.change("family_invite", { family_invite_id, status: FamilyInviteStatus.REVOKED });
}

/**
 * The rights are checked against the student whom the invitation names, never against a class from
 * the request. Every change to a single invitation must start here.
 */
function managedInvitation({ db, parameters, session }: ApiRequest<PersonSession>): InvitationRow {
  const invitation = findInvitation(db, "family_invite_id", parameters.text("family_invite_id"));
  if (!invitation) throw gone("This invitation has ended.");
  allowManaging(db, session.personId, invitation.student_id);
  return invitation;
}
