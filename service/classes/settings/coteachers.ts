/*
 * Teachers come into a class by an invitation or by a school administrator's choice, and are taken
 * out of it here too. An invitation starts as a link to copy or a mail, is looked up when somebody
 * opens it, and is spent or deleted when they answer. The answer looks it up again, so it doesn't
 * rely on what the page was told earlier. Both ways in end in the same insertion, which turns away
 * the class's own students. Direct additions and removals reply with the class's teachers as they
 * are afterwards, and the school's list is read separately.
 */
import type {
  ClassTeacherChange,
  CoteacherInvitation,
  SchoolTeachers,
} from "../../../src/core/records/classes";
import { validateEmail } from "../../../src/core/shared/validate_email";
import { grouped } from "../../database/grouped";
import type { ApiRequest } from "../../http/api";
import { gone, refused } from "../../http/errors";
import { allow, type PersonSession } from "../../rights";
import { findColleagueInvite, newColleagueInvite } from "../../people/colleague_invites";
import { removeTeacherOf } from "../../people/membership";
import { presentAdult, presentTeachers } from "../../people/present_class";
import { isListed } from "../../people/listed_teachers";
import { list } from "../../http/record_list";
import { classRow, personRow, type ClassRow, type PersonRow } from "../../people/rows";
import { managedClass } from "../../people/requested_class";
import { administersSchool, isStudentOf, isTeacherOf, managesClass } from "../../people/rights";
import { hashToken } from "../../secrets";
import type { Service } from "../../service";

/**
 * In seconds, 604800 in all. The mail's text promises the same week in words, so the two have to
 * change together.
 */
const WEEK = 7 * 24 * 3600;

/** The address of the page on which another teacher joins the class. It works once, and for a week. */
function newInvitation(
  { service, session }: ApiRequest<PersonSession>,
  placeId: string,
  email?: string,
): string {
  // A copied link has no address, so `isMailed` is false for it. A mailed one keeps the address
  // that it went to.
  const invite = { placeId, inviterId: session.personId, email, isMailed: email !== undefined, lives: WEEK };
  const token = newColleagueInvite(service, "coteacher_invite", invite);
  return `${service.pageOrigin}/#/checkCoteacherToken/${placeId}/${token}`;
}

export function makeInvitationLink(request: ApiRequest<PersonSession>): { invite_url: string } {
  const { class_id } = managedClass(request);
  return { invite_url: newInvitation(request, class_id) };
}

export function mailInvitation(request: ApiRequest<PersonSession>): void {
  const { service, db, parameters, session } = request;
  const { class_id, class_name } = managedClass(request);
  const address = parameters.text("to_address").trim();
  // Checked before the link is made, so a mistyped address leaves no invitation behind.
  if (!validateEmail(address)) throw refused("This is no email address.", "Please check it and try again.");
  // The name that the request gives could be anybody's.
  const { display_name } = personRow(db, session.personId)!;
  service.outbox.sendSparingly({
    to: address,
    subject: `${display_name} invites you to teach ${class_name} on Kivora`,
    text: `${display_name} would like you to become a teacher of the class ${class_name}.\nThe link can be used once, within a week.`,
    link: newInvitation(request, class_id, address),
  });
}

/**
 * Gives an invitation only while it can still be answered: one that is used, or whose class is
 * archived, counts as none. Archiving leaves the invitation itself untouched here, so being
 * archived is judged afresh at each call. Whether it is meant for the person asking is left to the
 * callers, since one of them tells a mismatch apart from a dead link.
 */
function findInvitation(request: ApiRequest) {
  const found = findColleagueInvite(request, "coteacher_invite", managesClass);
  if (!found || found.invite.is_used) return undefined;
  return classRow(request.db, found.invite.class_id)!.archive_date === null ? found : undefined;
}

/**
 * Whoever has joined by an invitation may open its mail again. That page signs everybody out first, so only the sign-in tells
 * them from others: until then the link leads on, and neither says whose it was nor lets anybody in.
 */
function hasLetSomebodyIn({ service, db, parameters }: ApiRequest): boolean {
  return db.has(
    `SELECT 1 FROM coteacher_invite
     WHERE token_hash = @hash AND class_id = @classId AND expire_date > @now AND is_used`,
    {
      hash: hashToken(parameters.text("token")),
      classId: parameters.text("invite_to_class_id"),
      now: service.now(),
    },
  );
}

/** Whoever has the link learns the names of the class and the inviter, and nobody else does. */
export function checkInvitation(request: ApiRequest): CoteacherInvitation {
  const { db, parameters, session } = request;
  const classId = parameters.text("invite_to_class_id");
  // Works without a session too, as the link may be opened before signing in.
  const isTeacher = isTeacherOf(db, session?.personId, classId);
  const invitation = findInvitation(request);
  if (!isTeacher && !invitation) {
    // Only the bare result goes out here, without class or inviter. Somebody signed in who doesn't
    // teach the class gets "invalid" for a used link, while the same link without a session gives
    // "valid" until it expires.
    return { result: !session && hasLetSomebodyIn(request) ? "valid" : "invalid" };
  }
  const { class_id, class_name } = classRow(db, classId)!;
  // Teaching the class already outweighs everything else: such a person reads "added" even if the
  // link is used up, and then there is no inviter to name. Past the check above, whoever isn't a
  // teacher has an invitation, which is why it can be read without a test.
  return {
    result: isTeacher ? "added" : invitation!.isMeant ? "valid" : "email_mismatch",
    class: { class_id, name: class_name },
    inviter: invitation?.inviter,
  };
}

export function answerInvitation(request: ApiRequest<PersonSession>): void {
  const { service, db, parameters, session } = request;
  const classId = parameters.text("invite_to_class_id");
  const invitation = findInvitation(request);
  if (!invitation?.isMeant) {
    throw gone(
      "This invitation is not valid or has expired.",
      "Please have the teacher of the class send you a new invitation.",
    );
  }
  // Accepting keeps the row and marks it used, because `hasLetSomebodyIn` looks for just that when
  // the mail is opened again. Declining deletes the row, so the link is "invalid" from then on. If
  // `addTeacher` refuses a student, the invitation is not marked and they can still accept it with
  // another account that it is meant for.
  db.transaction(() => {
    const { token_hash } = invitation.invite;
    if (parameters.flag("is_accepted")) {
      addTeacher(service, classId, session.personId);
      db.change("coteacher_invite", { token_hash, is_used: true });
    } else {
      db.remove("coteacher_invite", { token_hash });
    }
  });
}

export function addTeacher({ db, now }: Service, class_id: string, person_id: string): void {
  // Nobody is to be student and teacher of one class at once. The check sits here so that
  // invitations and school administrators both meet it.
  if (isStudentOf(db, person_id, class_id)) {
    throw refused("You are a student of this class.", "Please use a teacher's account.");
  }
  // A current, full member is one without a leave date who is no guest, so both are written as
  // null.
  const place = { join_date: now(), leave_date: null, is_guest: null };
  db.put("class_member", { class_id, person_id, role: "teacher", ...place });
}

export function removeTeacher(request: ApiRequest<PersonSession>): ClassTeacherChange {
  const { service, db, parameters, session } = request;
  const row = managedClass(request);
  const teacherId = parameters.text("teacher_id");
  // Somebody who doesn't teach the class any more is no error: nothing is removed, and the reply
  // shows how things stand. A repeated click therefore ends like the first.
  if (isTeacherOf(db, teacherId, row.class_id)) removeTeacherOf(service, row, teacherId, session.personId);
  return presentChange(service, row, teacherId);
}

/** With all teachers of the class: somebody may have taken over. */
function presentChange(
  service: Service,
  { class_id, class_name }: ClassRow,
  teacherId: string,
): ClassTeacherChange {
  // Call it after the change, since teachers and classes are read from the database here; of the
  // row passed in, only id and name are used. `teacher` is looked up without regard to a leave
  // date, so one who has left is found as long as their membership row is there. An id that never
  // taught this class gives no `teacher` at all.
  const { db } = service;
  const taught = db.all<{ class_id: string }>(
    `SELECT class_id FROM class_teacher JOIN class USING (class_id)
     WHERE person_id = @teacherId AND archive_date IS NULL`,
    { teacherId },
  );
  // The reply has their address: nobody learns it by an id alone.
  const teacher = db.get<PersonRow>(
    `SELECT person.* FROM class_member JOIN person USING (person_id)
     WHERE class_id = @class_id AND person_id = @teacherId AND role = 'teacher'`,
    { class_id, teacherId },
  );
  return {
    class: { class_id, name: class_name, teachers: list(presentTeachers(service, class_id, true)) },
    teacher: teacher && {
      ...presentAdult(service, teacher, true),
      teaches_ids: taught.map((row) => row.class_id),
    },
  };
}

/** Those on the school's own list, with the classes that they teach there. */
export function schoolTeachers({ db, parameters, session }: ApiRequest<PersonSession>): SchoolTeachers {
  const orgId = parameters.text("org_id");
  allow(administersSchool(db, session.personId, orgId));
  const teachers = db.all<Pick<PersonRow, "person_id" | "first_name" | "last_name" | "email">>(
    `SELECT person_id, first_name, last_name, email FROM person_role JOIN person USING (person_id)
     WHERE scope_id = @orgId AND role = 'teacher' ORDER BY folded(first_name), folded(last_name)`,
    { orgId },
  );
  // One row for each pair of class and teacher. A class with two teachers comes twice here, stands
  // in the `teaches_ids` of both, and makes one entry in `classes_map`, where the second row
  // overwrites the first with the same name. The map also holds classes whose teachers aren't on
  // the school's list.
  const taught = db.all<{ person_id: string; class_id: string; class_name: string }>(
    `SELECT person_id, class_id, class_name FROM class JOIN class_teacher USING (class_id)
     WHERE org_id = @orgId AND archive_date IS NULL
     ORDER BY class.create_date`,
    { orgId },
  );
  const taughtBy = grouped(taught, ({ person_id }) => person_id);
  return {
    teachers: teachers.map(({ email, ...teacher }) => ({
      ...teacher,
      email: email ?? undefined,
      teaches_ids: (taughtBy.get(teacher.person_id) ?? []).map(({ class_id }) => class_id),
    })),
    classes_map: Object.fromEntries(taught.map(({ class_id, class_name }) => [class_id, { class_name }])),
  };
}

export function addSchoolTeacher(request: ApiRequest<PersonSession>): ClassTeacherChange {
  const { service, db, parameters, session } = request;
  const row = managedClass(request);
  const { class_id, org_id } = row;
  const teacherId = parameters.text("teacher_id");
  // The class has to belong to the very school that the request names, and the person asking has
  // to administer it. A class without a school has null here, which equals no text, so `org_id` is
  // certain to be set below.
  allow(org_id === parameters.text("org_id") && administersSchool(db, session.personId, org_id));
  if (!isListed(db, org_id!, teacherId)) throw gone("This teacher isn't at your school.");
  // Who teaches the class already keeps their membership and its join date as they are.
  if (!isTeacherOf(db, teacherId, class_id)) addTeacher(service, class_id, teacherId);
  return presentChange(service, row, teacherId);
}
