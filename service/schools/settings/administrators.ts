import { randomBytes } from "node:crypto";
import type { AdminInvitation } from "../../../src/core/records/school_settings";
import { validateEmail } from "../../../src/core/shared/validate_email";
import type { ApiRequest } from "../../http/api";
import { refused } from "../../http/errors";
import type { PersonSession, Session } from "../../rights";
import { administeredSchool } from "../../people/administered_school";
import { classesTakenOver, removeTeacherOf } from "../../people/membership";
import { orgRow, personRow } from "../../people/rows";
import { administersSchool } from "../../people/rights";
import { hashToken } from "../../secrets";
import type { Service } from "../../service";

/** As the page promises it to whoever sends the link. */
const LIFE = 2 * 24 * 3600;

function newInvitation(request: ApiRequest<PersonSession>, org_id: string, email: string): string {
  const { service, db, session } = request;
  if (!validateEmail(email)) throw refused("This is no email address.", "Please check it and try again.");
  const token = randomBytes(24).toString("hex");
  db.run("DELETE FROM admin_invite WHERE expire_date < @now", { now: service.now() });
  db.put("admin_invite", {
    token_hash: hashToken(token),
    org_id,
    inviter_id: session.personId,
    email,
    expire_date: service.now() + LIFE,
  });
  return `${service.pageOrigin}/#/checkCoadminToken/${org_id}/${token}`;
}

export function makeAdminLink(request: ApiRequest<PersonSession>): {
  admin_email: string;
  invite_url: string;
} {
  const admin_email = request.parameters.text("admin_email").trim();
  return { admin_email, invite_url: newInvitation(request, administeredSchool(request), admin_email) };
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
  service.outbox.sendSparingly({
    to,
    subject: `${display_name} invites you to administer ${name} on Kivora`,
    text: `${display_name} would like you to become an administrator of ${name}.\nThe link can be used once, within two days.`,
    link: newInvitation(request, orgId, to),
  });
}

export function removeAdmin(request: ApiRequest<PersonSession>): void {
  const { service, db, parameters, session } = request;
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
  const { db } = service;
  db.transaction(() => {
    for (const row of classesTakenOver(db, ids)) removeTeacherOf(service, row, ids.adminId, askedBy);
    db.remove("person_role", { person_id: ids.adminId, role: "org_admin", scope_id: ids.orgId });
    // They may have been invited twice.
    db.run(
      `DELETE FROM admin_invite WHERE org_id = @orgId
       AND email = (SELECT email FROM person WHERE person_id = @adminId)`,
      ids,
    );
  });
}

interface Invite {
  token_hash: string;
  inviter_id: string;
  email: string;
}

/** Whoever no longer administers the school doesn't come back by a link of their own. */
function findInvite({ service, db, parameters }: ApiRequest, orgId: string): Invite | undefined {
  const invite = db.get<Invite>(
    "SELECT * FROM admin_invite WHERE token_hash = @hash AND org_id = @orgId AND expire_date > @now",
    { hash: hashToken(parameters.text("token")), orgId, now: service.now() },
  );
  return invite && administersSchool(db, invite.inviter_id, orgId) ? invite : undefined;
}

/** Also before anybody has signed in, when only the link itself can be checked. */
export function checkAdminInvitation(request: ApiRequest<Session | null>): AdminInvitation {
  const { db, parameters, session } = request;
  const orgId = parameters.text("invite_to_org_id");
  const person = session?.kind === "person" ? personRow(db, session.personId) : undefined;
  const isAdmin = db.has(
    "SELECT 1 FROM person_role WHERE person_id = @personId AND role = 'org_admin' AND scope_id = @orgId",
    { personId: person?.person_id, orgId },
  );
  const invite = findInvite(request, orgId);
  if (isAdmin) return { result: "added", org: { name: schoolName(request, orgId) } };
  if (!invite) return { result: "invalid" };
  const isMeant = !person || person.email?.toLowerCase() === invite.email.toLowerCase();
  return {
    result: isMeant ? "valid" : "email_mismatch",
    org: { name: schoolName(request, orgId) },
    inviter: { display_name: personRow(db, invite.inviter_id)!.display_name },
  };
}

export function answerAdminInvitation(request: ApiRequest<PersonSession>): void {
  const { db, parameters, session } = request;
  const org_id = parameters.text("invite_to_org_id");
  db.transaction(() => {
    const invite = findInvite(request, org_id);
    if (!invite || checkAdminInvitation(request).result !== "valid") {
      throw refused("This invitation is not valid or has expired.", "Please ask for a new one.");
    }
    db.remove("admin_invite", { token_hash: invite.token_hash });
    if (!parameters.flag("is_accepted")) return;
    db.put("person_role", { person_id: session.personId, role: "org_admin", scope_id: org_id });
  });
}

function schoolName({ db }: Pick<ApiRequest, "db">, orgId: string): string {
  return orgRow(db, orgId)?.name ?? "";
}
