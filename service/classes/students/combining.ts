import type { MergeOptions } from "../../../src/core/records/class_students";
import { keepForSchool } from "../../accounts/ways_in";
import type { Database } from "../../database/database";
import type { ApiRequest } from "../../http/api";
import { gone, refused, ServiceError } from "../../http/errors";
import { allow, type PersonSession } from "../../rights";
import { ICONS } from "../../people/icons";
import { isOnlyStudent } from "../../people/only_student";
import { presentStudents } from "../../people/present_class";
import { managedClass } from "../../people/requested_class";
import { allowManaging, isStudentOf, managedStudents } from "../../people/rights";
import type { PersonRow } from "../../people/rows";
import type { Service } from "../../service";
import { endSessionsOf } from "../../sessions";
import { displayNameAfter } from "./student_editor";

/** A student who began with the class's code, and later came with an account of their own, is in the class twice. */

export function combineOptions(request: ApiRequest<PersonSession>): MergeOptions {
  const { service, db, parameters, session } = request;
  const { class_id, class_name } = managedClass(request);
  const studentId = parameters.text("student_id");
  if (isStudentOf(db, studentId, class_id)) allowManaging(db, session.personId, studentId);
  const all = presentStudents(service, class_id, true).filter((student) => !student.is_sample_student);
  const managed = managedStudents(
    db,
    session.personId,
    all.map(({ person_id }) => person_id),
  );
  const students = all.filter(({ person_id }) => managed.has(person_id));
  const current = students.find(({ person_id }) => person_id === studentId);
  if (!current) throw gone("This student isn't in the class.");
  refuseAdult(db, studentId);
  return {
    sections: [
      {
        name: class_name,
        objects: students.filter(
          ({ email, person_id }) => Boolean(email) !== Boolean(current.email) && isOnlyStudent(db, person_id),
        ),
      },
    ],
  };
}

/** The account with an address stays, whichever of the two the teacher began with. */
export function combineStudents(request: ApiRequest<PersonSession>): void {
  const { service, db, parameters, session } = request;
  const { class_id } = managedClass(request);
  const ids = [parameters.text("from_student_id"), parameters.text("to_student_id")];
  const students = ids.map((id) => {
    allow(isStudentOf(db, id, class_id));
    // Whose journals become one, also have one family from then on.
    allowManaging(db, session.personId, id);
    refuseAdult(db, id);
    return db.get<PersonRow>("SELECT * FROM person WHERE person_id = @id", { id })!;
  });
  const stays = students.find(({ email }) => email);
  const goes = students.find(({ email, is_sample }) => !email && !is_sample);
  if (!stays || !goes) {
    throw refused(
      "These journals can't be combined.",
      "One student needs an email address, and the other one must have none.",
    );
  }
  for (const id of ids) keepForSchool(service, session.personId, id);
  db.transaction(() => {
    mergePeople(service, goes.person_id, stays.person_id);
    db.change("person", { person_id: stays.person_id, ...keptOf(stays, goes) });
  });
}

/** What the school has written down of a child, and their photo, where the account that stays has none. */
function keptOf(stays: PersonRow, goes: PersonRow): Partial<PersonRow> {
  const { first_name, last_name } = stays.last_name || !goes.last_name ? stays : goes;
  // Every account begins with an icon.
  const pictured = [stays, goes].find(({ photo }) => photo && !ICONS.includes(photo)) ?? stays;
  return {
    first_name,
    last_name,
    display_name: displayNameAfter(stays, { first_name, last_name }),
    photo: pictured.photo,
    org_person_id: stays.org_person_id || goes.org_person_id,
  };
}

/** Adults who learn in a class, too, decide about their accounts themselves. A child may also have joined with a parent's. */
export function refuseAdult(db: Database, personId: string): void {
  if (isOnlyStudent(db, personId)) return;
  throw new ServiceError(403, "This account isn't only a student's.", "It can't be merged.");
}

/** What belongs to an account's ways in, and ends with it. */
const NOT_HANDED_ON = [
  "session",
  "consent",
  "two_factor",
  "mailed_code",
  "mailed_token",
  "push_token",
  "task",
];

/** Authors are named there without a reference, so that their words outlive them. */
const NAMED_FREELY = [
  { owner: "conversation", field: "author_id" },
  { owner: "message", field: "author_id" },
  { owner: "outside_id", field: "owner_id" },
];

/** Everything that names the one person then names the other, whatever part of Kivora keeps it. */
export function mergePeople(service: Service, fromId: string, toId: string): void {
  const { db } = service;
  const people = { fromId, toId };
  endSessionsOf(service, fromId);
  db.transaction(() => {
    // Where both stand already, the better state of the two counts.
    db.run(
      `UPDATE class_member SET leave_date = NULL WHERE person_id = @toId AND class_id IN (
         SELECT class_id FROM present_member WHERE person_id = @fromId)`,
      people,
    );
    db.run(
      `UPDATE family SET approved = 1 WHERE child_id = @toId AND parent_id IN (
         SELECT parent_id FROM connected_family WHERE child_id = @fromId)`,
      people,
    );
    db.run(
      `UPDATE org_student SET archive_date = NULL WHERE person_id = @toId AND org_id IN (
         SELECT org_id FROM org_student WHERE person_id = @fromId AND archive_date IS NULL)`,
      people,
    );
    for (const { owner, field } of [...referencesToPeople(db), ...NAMED_FREELY]) {
      db.run(`UPDATE OR IGNORE ${owner} SET ${field} = @toId WHERE ${field} = @fromId`, people);
    }
    db.remove("person", { person_id: fromId });
    db.put("merged_person", { former_id: fromId, person_id: toId });
  });
}

function referencesToPeople(db: Database): { owner: string; field: string }[] {
  return db
    .all<{ owner: string; field: string }>(
      `SELECT tables.name AS owner, reference."from" AS field
       FROM sqlite_master AS tables, pragma_foreign_key_list(tables.name) AS reference
       WHERE tables.type = 'table' AND reference."table" = 'person'`,
    )
    .filter(({ owner }) => !NOT_HANDED_ON.includes(owner));
}
