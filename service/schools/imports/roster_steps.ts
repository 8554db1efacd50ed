/*
 * Carries out the steps of a roster plan, one at a time, and can take back those that created
 * something. takeStep hands each kind of step on to the code for it. People have to exist before
 * the classes that name them, because a member who isn't found is skipped. Archiving and changes
 * look at the database as it is at that moment, which may differ from what the plan saw. No
 * transaction is opened here.
 */
import { wholeName } from "../../../src/core/shared/names";
import { mailActivationLink } from "../../accounts/passwords";
import { freeAddress, replaceWaysIn } from "../../accounts/ways_in";
import { isAwaited } from "../../people/awaited";
import { partPictures, randomIcon } from "../../people/icons";
import { listTeacher } from "../../people/listed_teachers";
import { personRow } from "../../people/rows";
import { settingsOfNewClass } from "../../people/school_choices";
import type { Service } from "../../service";
import { ARE_OLD } from "../people/old_students";
import type { NewPerson, Step } from "./import_step";

/**
 * Students without a class whom the roster doesn't name. Whoever lacks that by which it names students may stand there as
 * somebody new, perhaps with a middle name, and all of their work is here.
 */
export const ARE_LEFT_OUT = `${ARE_OLD} AND EXISTS (
  SELECT 1 FROM person WHERE person.person_id = org_student.person_id
    AND iif(@byAddress, email, org_person_id) IS NOT NULL)`;

export function takeStep(service: Service, orgId: string, step: Step): void {
  switch (step.type) {
    case "teacher":
    case "student":
      return addPerson(service, orgId, step);
    case "class":
      return addClass(service, orgId, step);
    case "joins":
      if (step.bringsClasses) bringClasses(service, orgId, step.person_id);
      return listTeacher(service.db, orgId, step.person_id);
    case "changes":
      return changeStudent(service, step);
    case "archive":
      // Students who got a class by this import are no longer without one, so the class steps have
      // to be taken before.
      service.db.run(`UPDATE org_student SET archive_date = @now WHERE ${ARE_LEFT_OUT}`, {
        orgId,
        byAddress: step.byAddress,
        now: service.now(),
      });
      return;
    case "mail":
      return tellTeacher(service, step);
  }
}

/** Existing people change last, so there is nothing else to take back. */
export function takeBack({ db }: Service, step: Step): void {
  if (step.type === "class") db.remove("class", { class_id: step.class_id });
  if (step.type === "teacher" || step.type === "student") {
    db.remove("person", { person_id: step.person_id });
  }
}

function addPerson(service: Service, orgId: string, step: Extract<Step, NewPerson>): void {
  const { db, now } = service;
  const { type, person_id, first_name, last_name, email, org_person_id, password_hash } = step;
  freeAddress(service, email);
  db.put("person", {
    person_id,
    first_name,
    last_name,
    email,
    org_person_id,
    password_hash,
    display_name: wholeName({ first_name, last_name }),
    photo: randomIcon(),
    create_date: now(),
  });
  // A student isn't tied to the school here, but becomes a member of its classes in the class
  // steps.
  if (type === "teacher") listTeacher(db, orgId, person_id);
}

function addClass({ db, now }: Service, org_id: string, step: Extract<Step, { type: "class" }>): void {
  const { class_id, class_name, settings, teachers, students } = step;
  db.put("class", {
    class_id,
    org_id,
    class_name,
    settings: settingsOfNewClass(db, org_id, settings),
    create_date: now(),
  });
  const members = [
    ...teachers.map((id) => [id, "teacher"] as const),
    ...students.map((id) => [id, "student"] as const),
  ];
  for (const [id, role] of members) {
    // Somebody may have merged or deleted the account since the file was read.
    const person = personRow(db, id);
    // The id comes from the row that was found, not from the step. Whoever isn't found is skipped,
    // and the class stands without them.
    if (person) db.put("class_member", { class_id, person_id: person.person_id, role, join_date: now() });
  }
  partPictures({ db }, class_id, students);
}

/** A teacher without a school comes with all that they have made so far, but not with what is somebody else's, too. */
function bringClasses({ db }: Service, orgId: string, personId: string): void {
  // Classes without a school that the person teaches, unless another teacher has no role in this
  // school. One shared with a colleague from here moves along; one shared with somebody from
  // elsewhere stays.
  const own = `org_id IS NULL AND class_id IN (SELECT class_id FROM class_teacher WHERE person_id = @personId)
    AND NOT EXISTS (SELECT 1 FROM class_teacher AS other
      WHERE other.class_id = class.class_id AND other.person_id != @personId
        AND other.person_id NOT IN (SELECT person_id FROM person_role WHERE scope_id = @orgId))`;
  // Has to run before the update: that sets org_id, and afterwards the condition would find none
  // of these classes. A student in two of them is added once, and those listed already keep their
  // rows.
  db.run(
    `INSERT INTO org_student (org_id, person_id, display_name)
       SELECT DISTINCT @orgId, person_id, display_name
       FROM class JOIN class_student USING (class_id) JOIN person USING (person_id)
       WHERE ${own} AND NOT is_sample
       ON CONFLICT DO NOTHING`,
    { orgId, personId },
  );
  db.run(`UPDATE class SET org_id = @orgId WHERE ${own}`, { orgId, personId });
}

function changeStudent(service: Service, step: Extract<Step, { type: "changes" }>): void {
  const { person_id, org_person_id, email, password_hash } = step;
  freeAddress(service, email);
  // The two columns go opposite ways: a new ID replaces the old one, while an address just fills
  // an empty place, and that if nobody else has it. With ID 12 stored and 15 in the step, 15
  // stays; without one in the step, 12 does.
  service.db.run(
    `UPDATE person SET org_person_id = coalesce(@org_person_id, org_person_id),
       email = coalesce(email, (SELECT @email WHERE NOT EXISTS (SELECT 1 FROM person WHERE email = @email)))
     WHERE person_id = @person_id`,
    { person_id, org_person_id, email },
  );
  if (password_hash) replaceWaysIn(service, person_id, { passwordHash: password_hash, isGiven: true });
}

function tellTeacher(service: Service, { person_id, classNames }: Extract<Step, { type: "mail" }>): void {
  const teacher = personRow(service.db, person_id);
  // The account may be gone by now, or have no address to write to.
  if (!teacher?.email) return;
  // Who uses Google has no password either.
  if (isAwaited(service.db, person_id)) {
    // This mail goes out instead of the list of classes.
    mailActivationLink(service, person_id);
    return;
  }
  service.outbox.send({
    to: teacher.email,
    subject: "Your classes are on Kivora",
    text: `Your school has made these classes for you: ${classNames.join(", ")}.\nYou see them when you sign in to your account.`,
    link: `${service.pageOrigin}/#/login`,
  });
}
