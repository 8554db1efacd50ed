import { FamilyInviteStatus } from "../../../src/core/records/enums";
import type { FamilyInvitation } from "../../../src/core/records/family";
import type { SignedInPerson, SignInDemand } from "../../../src/core/records/sign_in";
import { signInWithGoogle } from "../../accounts/outside_sign_in";
import { signInWithPassword } from "../../accounts/password_sign_in";
import { createParent } from "../../accounts/sign_up";
import type { ApiRequest } from "../../http/api";
import { gone } from "../../http/errors";
import {
  declineAllProof,
  disconnectFamily,
  findInvitation,
  invitedChild,
  isAccepted,
  type InvitationRow,
} from "../../people/families/invitations";
import { isStudentsAccount } from "../../people/families/students_account";
import { personByEmail } from "../../people/rows";
import { isSameText } from "../../secrets";

/** What people do who hold the link of an invitation, with or without an account. */

export function invitation(request: ApiRequest): FamilyInvitation {
  const { db } = request;
  const asked = requested(request);
  const { token, status, contact, family_member_id } = asked;
  const email = contact.includes("@") ? contact : undefined;
  const holder = personByEmail(db, email);
  return {
    family_invite_id: token,
    status,
    email,
    student: { first_name: invitedChild(db, asked) },
    family_member_id: family_member_id ?? undefined,
    // To a child's account nobody signs in as family: they need one of their own.
    is_completed_account:
      holder !== undefined && !isStudentsAccount(db, holder.person_id, { isInvited: true }),
  };
}

export async function acceptWithNewAccount(request: ApiRequest): Promise<SignedInPerson> {
  requested(request);
  return createParent(request);
}

/** As demanding as any other sign-in. */
export async function acceptWithAccount(request: ApiRequest): Promise<SignedInPerson | SignInDemand> {
  requested(request);
  return request.parameters.has("id_token") ? signInWithGoogle(request) : signInWithPassword(request);
}

/**
 * Whoever has accepted this invitation leaves the journal. With others to the same address only what is open ends: the mail doesn't
 * say which journals they have meanwhile. Answers whose journals these were.
 */
export function declineInvitation(request: ApiRequest): { studentNames: string } {
  const { service, db, parameters } = request;
  const asked = requested(request);
  const all = isSameText(parameters.optionalText("decline_all") ?? "", declineAllProof(service, asked))
    ? db.all<InvitationRow>("SELECT * FROM family_invite WHERE contact_key = @contact_key", {
        contact_key: asked.contact_key,
      })
    : [asked];
  const isAsked = (one: InvitationRow) => one.family_invite_id === asked.family_invite_id;
  const declined = all.filter(
    (one) => one.status === FamilyInviteStatus.PENDING || (isAsked(one) && isAccepted(one)),
  );
  if (!declined.length) throw gone("This invitation has ended.");
  db.transaction(() => {
    for (const { family_invite_id, student_id, family_member_id } of declined) {
      if (family_member_id)
        disconnectFamily(service, family_member_id, student_id, FamilyInviteStatus.INVITE_DECLINED);
      db.change("family_invite", { family_invite_id, status: FamilyInviteStatus.INVITE_DECLINED });
    }
  });
  const names = declined.map((one) => invitedChild(db, one));
  return { studentNames: new Intl.ListFormat("en").format(new Set(names)) };
}

function requested({ db, parameters }: Pick<ApiRequest, "db" | "parameters">): InvitationRow {
  const found = findInvitation(db, "token", parameters.text("family_invite_id"));
  if (!found) throw gone("This invitation is not valid", "Please contact your teacher for a new invitation.");
  return found;
}
