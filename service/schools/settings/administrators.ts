/*
 * Lets people become administrators of a school by invitation, and takes the role from them again.
 * An invitation is either mailed or handed out as a link, and both ways go through the same
 * helper, which stores it and builds the address around its token. The invited person first has
 * the token checked and then answers, which uses it up. Administrators are the person_role rows
 * with role org_admin and the school as scope, so joining and leaving come down to writing or
 * deleting one such row.
 */
import type { AdminInvitation } from "../../../src/core/records/school_settings";
import { validateEmail } from "../../../src/core/shared/validate_email";
import type { ApiRequest } from "../../http/api";
import { refused } from "../../http/errors";
import type { PersonSession, Session } from "../../rights";
import { administeredSchool } from "../../people/administered_school";
import { endInvitesOf, findColleagueInvite, newColleagueInvite } from "../../people/colleague_invites";
import { classesTakenOver, removeTeacherOf } from "../../people/membership";
import { orgRow, personRow } from "../../people/rows";
import { administersSchool } from "../../people/rights";
import type { Service } from "../../service";

/** As the page promises it to whoever sends the link. */
const LIFE = 2 * 24 * 3600;

/**
 * The address is checked before anything is stored. The token is the last part of the link, after
 * the id of the school.
 */
function newInvitation(
  { service, session }: ApiRequest<PersonSession>,
  placeId: string,
  { email, isMailed }: { email: string; isMailed: boolean },
): string {
  if (!validateEmail(email)) throw refused("This is no email address.", "Please check it and try again.");
  const invite = { placeId, inviterId: session.personId, email, isMailed, lives: LIFE };
  const token = newColleagueInvite(service, "admin_invite", invite);
  return `${service.pageOrigin}/#/checkCoadminToken/${placeId}/${token}`;
}

export function makeAdminLink(request: ApiRequest<PersonSession>): {
  admin_email: string;
  invite_url: string;
} {
  const email = request.parameters.text("admin_email").trim();
  // The school is settled before newInvitation runs, so a caller without rights there is turned
  // away before the address is looked at.
  const invite_url = newInvitation(request, administeredSchool(request), { email, isMailed: false });
  return { admin_email: email, invite_url };
}

export function mailAdminInvitation(request: ApiRequest<PersonSession>): void {
  const { service, db, parameters, session } = request;
  const orgId = administeredSchool(request);
  const to = parameters.text("to_address").trim();
  const admin = db.get<{ display_name: string }>(
    `SELECT display_name FROM person JOIN person_role USING (person_id)
     WHERE email = @to AND role = 'org_admin' AND scope_id = @orgId`,
    { to, orgId },
  );
  if (admin) throw refused(`${admin.display_name} administers this school already.`);
  const { display_name } = personRow(db, session.personId)!;
  const name = schoolName(request, orgId);
  // The message is built before the outbox is called. So a malformed address is refused by
  // newInvitation, and nothing is handed over for sending.
  service.outbox.sendSparingly({
    to,
    subject: `${display_name} invites you to administer ${name} on Kivora`,
    text: `${display_name} would like you to become an administrator of ${name}.\nThe link can be used once, within two days.`,
    link: newInvitation(request, orgId, { email: to, isMailed: true }),
  });
}

export function removeAdmin(request: ApiRequest<PersonSession>): void {
  const { service, db, parameters, session } = request;
  // An admin_id that has no role here is not refused: the removal then finds no row to delete.
  const ids = { orgId: administeredSchool(request), adminId: parameters.text("admin_id") };
  const hasOthers = db.has(
    "SELECT 1 FROM person_role WHERE scope_id = @orgId AND role = 'org_admin' AND person_id != @adminId",
    ids,
  );
  // A district may leave a school without one, and still administers it.
  if (ids.adminId === session.personId && !hasOthers) {
    throw refused(
      "You are this school's only administrator.",
      "Please invite somebody else first, and leave once they have accepted.",
    );
  }
  takeAdminOut(service, { ...ids, askedBy: session.personId });
}

/** They keep what they really teach. Where they only replaced somebody, the next administrator does. */
export function takeAdminOut(
  service: Service,
  { askedBy, ...ids }: { orgId: string; adminId: string; askedBy?: string },
): void {
  // All steps share one transaction, so nobody is left half removed. Whoever goes of their own
  // accord keeps the invitations they have sent. If somebody else asks, or askedBy is missing,
  // these end too.
  const { db } = service;
  db.transaction(() => {
    // Runs before the invitations are deleted, as that statement reads from class_teacher which
    // classes the person still teaches.
    for (const row of classesTakenOver(db, ids)) removeTeacherOf(service, row, ids.adminId, askedBy);
    if (askedBy !== ids.adminId) {
      endInvitesOf(service, "admin_invite", ids.orgId, ids.adminId);
      // Those to classes that they only administered, too.
      db.run(
        `DELETE FROM coteacher_invite WHERE inviter_id = @adminId
           AND class_id IN (SELECT class_id FROM class WHERE org_id = @orgId)
           AND class_id NOT IN (SELECT class_id FROM class_teacher WHERE person_id = @adminId)`,
        ids,
      );
    }
    db.remove("person_role", { person_id: ids.adminId, role: "org_admin", scope_id: ids.orgId });
  });
}

/** Also before anybody has signed in, when only the link itself can be checked. */
export function checkAdminInvitation(request: ApiRequest<Session | null>): AdminInvitation {
  const { db, parameters, session } = request;
  const orgId = parameters.text("invite_to_org_id");
  const isAdmin = db.has(
    "SELECT 1 FROM person_role WHERE person_id = @personId AND role = 'org_admin' AND scope_id = @orgId",
    { personId: session?.personId, orgId },
  );
  const found = findColleagueInvite(request, "admin_invite", administersSchool);
  // Comes before the test for a missing invitation: whoever has accepted reads "added", though
  // their invitation is gone by then.
  if (isAdmin) return { result: "added", org: { name: schoolName(request, orgId) } };
  if (!found) return { result: "invalid" };
  return {
    result: found.isMeant ? "valid" : "email_mismatch",
    org: { name: schoolName(request, orgId) },
    inviter: found.inviter,
  };
}

export function answerAdminInvitation(request: ApiRequest<PersonSession>): void {
  const { service, db, parameters, session } = request;
  const org_id = parameters.text("invite_to_org_id");
  // Looking up, using up and granting belong to one transaction, so a failure in between leaves
  // the invitation as it was.
  db.transaction(() => {
    const found = findColleagueInvite(request, "admin_invite", administersSchool);
    // Only "valid" will do. Somebody with another address is refused, and so is a person who
    // administers the school already.
    if (!found || checkAdminInvitation(request).result !== "valid") {
      throw refused("This invitation is not valid or has expired.", "Please ask for a new one.");
    }
    // Removed before the answer is read, so declining uses the invitation up as well.
    db.remove("admin_invite", { token_hash: found.invite.token_hash });
    if (!parameters.flag("is_accepted")) return;
    const place = { person_id: session.personId, role: "org_admin", scope_id: org_id };
    db.put("person_role", { ...place, join_date: service.now() });
  });
}

function schoolName({ db }: Pick<ApiRequest, "db">, orgId: string): string {
  return orgRow(db, orgId)?.name ?? "";
}
