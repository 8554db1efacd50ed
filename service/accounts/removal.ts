/*
 * Ends accounts in steps tied together by a mailed token. A request checks who may leave and mails
 * a link; the token in it first serves to describe what will be lost and is then used up by the
 * deletion itself. The actual work is in removePerson, which settles the person's classes before
 * it deletes their row. The description and the removal share one SQL condition for classes that
 * end, and the keep… checks stop either step by throwing.
 */
import type { Database } from "../database/database";
import type { ApiRequest } from "../http/api";
import { overtaken, ServiceError } from "../http/errors";
import type { PersonSession } from "../rights";
import { signOutDevices } from "../classes/settings/sign_out_students";
import { removeTeacherOf } from "../people/membership";
import { isLastManager } from "../people/rights";
import { isOnlyStudent } from "../people/only_student";
import { presentAuthUser } from "../people/present_account";
import { personRow, type ClassRow } from "../people/rows";
import type { Service } from "../service";
import { endSessionsOf } from "../sessions";
import { mailedTokenOwner, newMailedToken, useMailedToken } from "./mailed_tokens";

/** The account ends only with the link in the mail. */
export function requestDeletion({ service, db, session }: ApiRequest<PersonSession>): void {
  const { personId } = session;
  keepLastManager(db, personId);
  keepOnlyAdministrator(db, personId);
  const { email } = personRow(db, personId)!;
  // Without an address there is nowhere to send the link, and accounts that are only a student's
  // are left to the teacher.
  if (!email || isOnlyStudent(db, personId)) {
    throw new ServiceError(403, "Please ask your teacher to delete this account.");
  }
  if (presentAuthUser(service, personId).org_teaches_orgs_ids!.length) {
    throw new ServiceError(
      403,
      "This account needs to be removed from a school dashboard before it can be deleted. Please contact your admin.",
    );
  }
  // Nothing is deleted yet: the account stays as it is until deleteAccount receives this token.
  service.outbox.send({
    to: email,
    subject: "Delete your Kivora account",
    text: "The link below shows what will be lost and deletes your account.\nIf you want to keep it, nothing needs to be done.",
    link: `${service.pageOrigin}/#/delete_account/${newMailedToken(service, "deletion", personId)}`,
  });
}

/** Of the running classes: those that end with somebody's account. Of a school's an administrator takes care. */
const HAS_NO_OTHER_TEACHER = `archive_date IS NULL
  AND class_id IN (SELECT class_id FROM class_teacher WHERE person_id = @personId)
  AND class_id NOT IN (SELECT class_id FROM class_teacher WHERE person_id != @personId)
  AND NOT EXISTS (SELECT 1 FROM person_role
    WHERE scope_id = org_id AND role = 'org_admin' AND person_id != @personId)`;

export function describeDeletion({ service, db, parameters }: ApiRequest) {
  const token = parameters.text("delete_token");
  // The same token is needed again by deleteAccount, so its owner is looked up first, and
  // useMailedToken is reached only when that lookup gives nobody.
  const personId = mailedTokenOwner(service, token, "deletion") ?? useMailedToken(service, token, "deletion");
  const { email, teaches_ids, org_admin_org_ids } = presentAuthUser(service, personId);
  // Names only ending classes with at least one student who isn't a sample. removePerson archives
  // by the same condition without that filter, so a class holding nothing but sample students is
  // archived there but not listed here.
  const ending_classes = db.column<string>(
    `SELECT class_name FROM class WHERE ${HAS_NO_OTHER_TEACHER} AND EXISTS (
       SELECT 1 FROM class_student JOIN person USING (person_id)
       WHERE class_student.class_id = class.class_id AND NOT is_sample)
     ORDER BY counted(folded(class_name))`,
    { personId },
  );
  // An org_count of 0 becomes undefined, while the other counts stay 0. Comments in classes that
  // led_class lists for this person are left out of comment_count.
  return {
    email,
    org_count: org_admin_org_ids!.length || undefined,
    class_count: teaches_ids!.length,
    ending_classes,
    comment_count: db.count(
      `SELECT count(*) FROM item_comment WHERE author_id = @personId AND NOT EXISTS (
         SELECT 1 FROM led_class WHERE led_class.class_id = item_comment.class_id AND person_id = @personId)`,
      { personId },
    ),
    conversation_count: db.count("SELECT count(*) FROM conversation_person WHERE person_id = @personId", {
      personId,
    }),
  };
}

export function deleteAccount({ service, db, parameters }: ApiRequest): void {
  // The school may have changed since the mail was sent, so the administrator check runs again. It
  // shares a transaction with the use of the token, so that a refusal doesn't cost the person
  // their link. The check for the last manager follows inside removePerson.
  db.transaction(() => {
    const personId = useMailedToken(service, parameters.text("delete_token"), "deletion");
    keepOnlyAdministrator(db, personId);
    removePerson(service, personId);
  });
}

/** Nobody could let anybody else into the school again. */
function keepOnlyAdministrator(db: Database, personId: string): void {
  // Finds a school that would be left without anybody in charge: no other org_admin, no
  // district_admin of its district, yet somebody else with a role there or a student who isn't
  // archived. A sole administrator with one teacher is refused; one whose school has nobody else
  // may go. With several such schools, the message names just one.
  const school = db.get<{ name: string }>(
    `SELECT name FROM person_role AS own JOIN org ON org_id = scope_id
     WHERE person_id = @personId AND role = 'org_admin'
       AND NOT EXISTS (SELECT 1 FROM person_role AS other WHERE other.person_id != @personId
         AND (other.scope_id = org_id AND role = 'org_admin' OR other.scope_id = district_id AND role = 'district_admin'))
       AND (EXISTS (SELECT 1 FROM person_role AS other WHERE other.scope_id = org_id AND other.person_id != @personId)
         OR EXISTS (SELECT 1 FROM org_student WHERE org_student.org_id = org.org_id AND archive_date IS NULL))`,
    { personId },
  );
  if (!school) return;
  throw overtaken(
    `You are the only administrator of ${school.name}.`,
    "Please invite somebody else first, and delete your account once they have accepted.",
  );
}

function keepLastManager(db: Database, personId: string): void {
  if (!isLastManager(db, personId)) return;
  throw overtaken(
    "Nobody else manages the staff's accounts.",
    "Please have somebody else made an admin manager first.",
  );
}

/** Students keep their work: a class that loses its last teacher goes to an administrator of its school, or is archived. */
export function removePerson(service: Service, personId: string): void {
  const { db } = service;
  // Comes before the sessions end, so that a refused removal leaves the person signed in. It is
  // repeated here because removePerson can be called without requestDeletion.
  keepLastManager(db, personId);
  endSessionsOf(service, personId);
  db.transaction(() => {
    // Classes whose school has another administrator are handed on here. The archiving below
    // passes over them, since its condition excludes any class with such an administrator.
    const ofSchools = db.all<ClassRow>(
      `SELECT class.* FROM class_teacher JOIN class USING (class_id) WHERE person_id = @personId
         AND org_id IN (SELECT scope_id FROM person_role WHERE role = 'org_admin' AND person_id != @personId)`,
      { personId },
    );
    for (const row of ofSchools) removeTeacherOf(service, row, personId, personId);
    const values = { personId, now: service.now() };
    // Finds the classes through the person's class_teacher rows, so it has to run before
    // memberships are closed and the person is deleted. A class whose org_id is NULL matches no
    // administrator and is archived too if nobody else teaches it.
    const ended = db.column<string>(
      `UPDATE class SET archive_date = @now WHERE ${HAS_NO_OTHER_TEACHER} RETURNING class_id`,
      values,
    );
    // Their tablets would go on collecting work that has no place any more.
    signOutDevices(service, ...ended);
    // So that what they have given in their classes stays with these.
    db.run(
      "UPDATE class_member SET leave_date = @now WHERE person_id = @personId AND leave_date IS NULL",
      values,
    );
    db.remove("person", { person_id: personId });
    db.remove("outside_id", { owner_id: personId });
  });
}
