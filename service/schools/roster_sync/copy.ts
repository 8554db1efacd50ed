/*
 * Takes one shared school of a roster over into the database, in steps that a caller runs one
 * after another on the same SchoolCopy. People have to be taken over before roles, families and
 * classes can find them, and classes before they can be filled. Two tables carry the memory
 * between runs: outside_id ties a roster's id to the person or class made for it, and
 * roster_sync_link notes which pairs have been connected before. Whether existing records are
 * reset, and whether anybody leaves the school, depends on isFull and chosen.
 */
import type { RosterSyncStep } from "../../../src/core/records/roster_sync";
import { wholeName } from "../../../src/core/shared/names";
import { freeAddress } from "../../accounts/ways_in";
import { newId } from "../../ids";
import { settingsOfNewClass } from "../../people/school_choices";
import type { Service } from "../../service";
import type { SyncErrorKind } from "./errors";
import type { SharedClass, SharedPerson, SharedSchool } from "./provider";
import { personByEmail } from "../../people/rows";
import { takeTeacherOut } from "../people/teacher_accounts";
import { takeAdminOut } from "../settings/administrators";
import { activateSchoolStudent, archiveSchoolStudent } from "../tables/archiving";

type RosterProvider = "clever" | "classlink";

/**
 * The two options work together: people leave the school only in a full run without chosen. A full
 * run with chosen resets the named records and removes nobody from the school.
 */
export interface SchoolCopy {
  service: Service;
  provider: RosterProvider;
  orgId: string;
  shared: SharedSchool;
  /** Resets what was changed at Kivora, and lets go whom the roster no longer names. Otherwise only new records come. */
  isFull: boolean;
  /** Of all records only those with these ids are taken over. The others stay as they are, and nobody leaves. */
  chosen?: ReadonlySet<string>;
  /**
   * Called for a record that can't be taken over as it stands. The step then goes on with the next
   * one.
   */
  report(kind: SyncErrorKind, record: { id: string; name: string }): void;
}

/**
 * Whether this run connects the two. At night it does so only when the roster says it for the first time: whom a school
 * has archived, or taken out of a class, stays so.
 */
function connects(
  { service, orgId, isFull }: SchoolCopy,
  one: { id: string },
  other: { id: string },
): boolean {
  // The pair is noted in full runs too, so that a later nightly run knows it. A new pair changes
  // one row and connects; the next night the conflict changes none and the answer is false.
  const isNew = service.db.run(
    "INSERT INTO roster_sync_link (scope_id, one_id, other_id) VALUES (@orgId, @one, @other) ON CONFLICT DO NOTHING",
    { orgId, one: one.id, other: other.id },
  );
  return isFull || isNew > 0;
}

/**
 * Without a set everything is wanted, whereas an empty set wants nothing.
 */
const isWanted = ({ chosen }: SchoolCopy, { id }: { id: string }) => !chosen || chosen.has(id);

/** What each step takes over. Answers how many records there were. */
export const COPY_STEPS: Partial<Record<RosterSyncStep, (copy: SchoolCopy) => number>> = {
  sync_schools(copy) {
    const { service, orgId, shared, isFull, chosen } = copy;
    // Who has left the roster is new there when they come back.
    if (isFull && !chosen) {
      // Links from the school to people who are missing from the roster are spared, because
      // letStaffGo needs them later in the same run to find out who has left. The links still
      // valid are noted afresh by the steps that follow.
      service.db.run(
        `DELETE FROM roster_sync_link WHERE scope_id = @orgId AND NOT (${HAS_LEFT})`,
        leaving(copy),
      );
    }
    // A nightly run leaves the name alone, so one that was changed here lasts until the next full
    // run.
    if (isFull && isWanted(copy, shared)) {
      service.db.change("org", { org_id: orgId, name: shared.name });
    }
    return 1;
  },
  sync_school_admins: (copy) => takePeople(copy, [copy.shared.administrator]),
  sync_teachers(copy) {
    // Has to come before the roles, as giveRole passes over whoever has no account yet.
    const count = takePeople(copy, copy.shared.teachers);
    for (const teacher of copy.shared.teachers) giveRole(copy, teacher, "teacher");
    return count;
  },
  sync_students: takeStudents,
  sync_families: takeFamilies,
  // The filter does the work as well as the counting. Known classes that a nightly run leaves
  // untouched are counted too.
  sync_classes: (copy) =>
    copy.shared.classes.filter((taught) => isWanted(copy, taught) && takeClass(copy, taught)).length,
  add_school_admins_to_schools(copy) {
    giveRole(copy, copy.shared.administrator, "org_admin");
    return 1;
  },
  add_teachers_and_students_to_classes(copy) {
    // By now the present administrator needs to have the role already: letStaffGo removes nobody
    // if the school would be left without one.
    if (copy.isFull && !copy.chosen) letStaffGo(copy);
    return copy.shared.classes
      .filter((taught) => isWanted(copy, taught))
      .reduce((count, taught) => count + fillClass(copy, taught), 0);
  },
};

/** Whom the roster has brought to the school, and names there no more. */
const HAS_LEFT = "one_id = @schoolId AND other_id NOT IN (SELECT value FROM json_each(@present))";

/**
 * Supplies the values that HAS_LEFT expects. Parents aren't listed, and needn't be: their links
 * start from a student's id and not from the school's, so the condition passes them by.
 */
function leaving({ orgId, shared }: SchoolCopy) {
  const { id: schoolId, administrator, teachers, students } = shared;
  const present = [administrator, ...teachers, ...students].map(({ id }) => id);
  return { orgId, schoolId, present: JSON.stringify(present) };
}

function letStaffGo(copy: SchoolCopy): void {
  const { service, provider, orgId, shared } = copy;
  const { db } = service;
  const values = leaving(copy);
  // A missing address becomes null in the JSON, and the query filters it out. A single NULL in the
  // list would make NOT IN true for nobody, and no one would ever be found to have left.
  const addresses = [shared.administrator, ...shared.teachers].map(({ email }) => email?.toLowerCase());
  // The join with person_role limits this to people with a role at the school. Somebody who is
  // both teacher and administrator comes out once, with isTeacher 1.
  const gone = db.all<{ person_id: string; isTeacher: number }>(
    `SELECT person_id, max(role = 'teacher') AS isTeacher
     FROM roster_sync_link AS link JOIN outside_id ON provider = @provider AND outside_id = other_id
     JOIN person ON person_id = owner_id JOIN person_role USING (person_id)
     WHERE link.scope_id = @orgId AND ${HAS_LEFT} AND person_role.scope_id = @orgId
       -- Rosters are made anew, and then call the same people otherwise.
       AND coalesce(lower(email), '') NOT IN (SELECT value FROM json_each(@addresses) WHERE value IS NOT NULL)
     GROUP BY person_id`,
    { ...values, provider, addresses: JSON.stringify(addresses) },
  );
  // Has to follow the query above, which finds the people through these very links.
  db.run(`DELETE FROM roster_sync_link WHERE scope_id = @orgId AND ${HAS_LEFT}`, values);
  // Looks for an administrator who stays. If A and B administer the school and the roster drops A,
  // B is found and A can go; if A is the only one, nothing is found.
  const isLed = db.has(
    `SELECT 1 FROM person_role WHERE scope_id = @orgId AND role = 'org_admin'
       AND person_id NOT IN (SELECT value FROM json_each(@gone))`,
    { orgId, gone: JSON.stringify(gone.map(({ person_id }) => person_id)) },
  );
  // Nobody could take over from them: somebody has to look into that school.
  if (!isLed) return;
  // A teacher who administers it, too, was made an administrator by the school itself.
  for (const { person_id: adminId, isTeacher } of gone) {
    if (!isTeacher) takeAdminOut(service, { orgId, adminId });
  }
  // Goes through everybody who has left, including those just taken out as administrators.
  for (const { person_id: teacherId } of gone) takeTeacherOut(service, { orgId, teacherId });
}

/** Those of the school whom the roster has brought and who haven't left. */
export function countRosteredStudents({ db }: Service, provider: RosterProvider, orgId: string): number {
  // EXISTS counts a student with two ids of the same provider once, where a join would count two.
  return db.count(
    `SELECT count(*) FROM org_student WHERE org_id = @orgId AND archive_date IS NULL
       AND EXISTS (SELECT 1 FROM outside_id WHERE owner_id = person_id AND provider = @provider)`,
    { orgId, provider },
  );
}

function findPerson({ db }: Service, provider: RosterProvider, { id }: SharedPerson) {
  // The roster's id alone decides, never the address. No row means that the person hasn't been
  // taken over.
  return db.get<{ person_id: string; create_date: number }>(
    `SELECT person_id, create_date FROM person JOIN outside_id ON owner_id = person_id
     WHERE provider = @provider AND outside_id = @id`,
    { provider, id },
  );
}

const fullName = ({ firstName, lastName }: SharedPerson) =>
  wholeName({ first_name: firstName, last_name: lastName });

/**
 * Counts whoever ends up with an account, including those already known whom a nightly run leaves
 * unchanged.
 */
function takePeople(copy: SchoolCopy, people: SharedPerson[]): number {
  return people.filter((person) => isWanted(copy, person) && takePerson(copy, person)).length;
}

/** Who has an account already keeps it: an address alone must not bring it under the district. */
function takePerson(copy: SchoolCopy, person: SharedPerson, number?: string): string | undefined {
  const { service, provider, isFull, report } = copy;
  const { db, now } = service;
  const known = findPerson(service, provider, person);
  // At night a known account is left exactly as it is, so changes made here survive until a full
  // run.
  if (known && !isFull) return known.person_id;
  const { id, email, firstName: first_name, lastName: last_name } = person;
  freeAddress(service, email);
  const other = personByEmail(db, email);
  // The address may belong to the known person themselves, which is fine. If it is somebody
  // else's, a known person keeps their old data and can still get roles and classes, while a new
  // one gets no account and is left out.
  if (other && other.person_id !== known?.person_id) {
    report("email_in_use", { id, name: fullName(person) });
    return known?.person_id;
  }
  // The id and the first date of a known person are carried over, so that what refers to them
  // stays intact.
  const person_id = known?.person_id ?? newId("person");
  db.put("person", {
    person_id,
    email,
    email_verified: true,
    first_name,
    last_name,
    display_name: fullName(person),
    account_type: provider,
    org_person_id: number,
    create_date: known?.create_date ?? now(),
  });
  // Without this row the next run wouldn't recognise the person, would find their address taken by
  // their own account and report email_in_use.
  db.put("outside_id", { provider, outside_id: id, owner_id: person_id });
  return person_id;
}

function giveRole(copy: SchoolCopy, person: SharedPerson, role: string): void {
  const { service, provider, orgId: scope_id, shared } = copy;
  const found = isWanted(copy, person) && findPerson(service, provider, person);
  // connects comes last because it writes. If it ran for somebody without an account, the pair
  // would be noted as connected, and later nightly runs would no longer give the role.
  if (found && connects(copy, shared, person))
    service.db.put("person_role", { person_id: found.person_id, role, scope_id });
}

function takeStudents(copy: SchoolCopy): number {
  const { service, provider, orgId: org_id, shared, isFull, chosen, report } = copy;
  const { db } = service;
  const numbers = new Set<string>();
  const taken = shared.students.flatMap((student) => {
    const { id, number } = student;
    // Noted before the check for chosen records, so that the outcome doesn't depend on the choice:
    // if A and B share a number and only B is chosen, B still counts as the second and is
    // reported.
    const isSecond = numbers.has(number);
    numbers.add(number);
    if (!isWanted(copy, student)) return [];
    if (isSecond) {
      report("student_number_twice", { id, name: fullName(student) });
      return [];
    }
    const person_id = takePerson(copy, student, number);
    if (!person_id) return [];
    // A student whom the school has archived gets past this only in a full run, which activates
    // them again.
    if (connects(copy, shared, student)) {
      activateSchoolStudent(db, org_id, person_id);
      db.put("org_student", { org_id, person_id, display_name: fullName(student), archive_date: null });
    }
    return person_id;
  });
  if (isFull && !chosen) {
    // Who was left out because of a fault in the roster hasn't left.
    const present = shared.students.map(({ id }) => id);
    // Students without an id from this provider don't appear in the join and so are never archived
    // here. One with two ids stays as long as either is in the roster, since the sum is then 1 and
    // not 0.
    const gone = db.column(
      `SELECT person_id FROM org_student JOIN outside_id ON owner_id = person_id AND provider = @provider
       WHERE org_id = @org_id AND archive_date IS NULL GROUP BY person_id
       HAVING sum(outside_id IN (SELECT value FROM json_each(@present))) = 0`,
      { org_id, provider, present: JSON.stringify(present) },
    );
    for (const id of gone) archiveSchoolStudent(service, org_id, id);
  }
  return taken.length;
}

function takeFamilies(copy: SchoolCopy): number {
  const { service, provider, orgId: scope_id, shared, isFull } = copy;
  // wasTold has to be settled before takePerson runs, because afterwards the parent would be found
  // in any case. The count is of students, so two siblings with the same parent count twice.
  const connected = shared.students.filter((student) => {
    const child = findPerson(service, provider, student);
    const { family } = student;
    // In databases from before it was noted whom the roster has told.
    const wasTold =
      family &&
      findPerson(service, provider, family) &&
      service.db.remove("roster_sync_link", { scope_id, one_id: student.id, other_id: "" }) > 0;
    // The child is checked first, so that no parent account is made for a student who was left
    // out.
    const parent_id = child && family && isWanted(copy, family) && takePerson(copy, family);
    if (!parent_id) return false;
    // connects stands first so that the pair is noted even where wasTold then prevents the
    // connection. The following nights it is no longer new.
    if (connects(copy, student, family) && (isFull || !wasTold)) {
      connectFamily(service, parent_id, child.person_id);
    }
    return true;
  });
  return connected.length;
}

/** Rosters go on naming whom a school has taken out of a family. Who is in it keeps their first date. */
function connectFamily({ db, now }: Service, parentId: string, childId: string): void {
  // An existing connection is only approved, and its create_date isn't touched. For a removed pair
  // the SELECT yields no row, so nothing happens.
  db.run(
    `INSERT INTO family (parent_id, child_id, approved, create_date)
     SELECT @parentId, @childId, 1, @now WHERE NOT EXISTS (
       SELECT 1 FROM removed_family WHERE parent_id = @parentId AND child_id = @childId)
     ON CONFLICT DO UPDATE SET approved = 1`,
    { parentId, childId, now: now() },
  );
}

function findClass({ db }: Service, provider: RosterProvider, { id }: SharedClass) {
  return db.get<{ class_id: string; create_date: number }>(
    `SELECT class_id, create_date FROM class JOIN outside_id ON owner_id = class_id
     WHERE provider = @provider AND outside_id = @id`,
    { provider, id },
  );
}

function takeClass({ service, provider, orgId, isFull, report }: SchoolCopy, taught: SharedClass): boolean {
  const { db, now } = service;
  const { id, name, teacher } = taught;
  // Also catches a class whose teacher is named but got no account, for instance because of an
  // address in use. A class that exists already stays as it was.
  if (!teacher || !findPerson(service, provider, teacher)) {
    report("class_without_teacher", { id, name });
    return false;
  }
  const known = findClass(service, provider, taught);
  if (known && !isFull) return true;
  const class_id = known?.class_id ?? newId("class");
  // A full run resets the name and brings an archived class back, but leaves the settings alone:
  // they are written only for a new class.
  db.put("class", {
    class_id,
    org_id: orgId,
    class_name: name,
    archive_date: null,
    create_date: known?.create_date ?? now(),
    ...(!known && { settings: settingsOfNewClass(db, orgId) }),
  });
  // Without this row findClass would miss the class, and each run would make another.
  db.put("outside_id", { provider, outside_id: id, owner_id: class_id });
  return true;
}

function fillClass(copy: SchoolCopy, taught: SharedClass): number {
  const { service, provider, isFull } = copy;
  const { db, now } = service;
  const class_id = findClass(service, provider, taught)?.class_id;
  if (!class_id) return 0;
  const join_date = now();
  // Holds everybody who has an account, connected in this run or not, because the update below
  // takes out whoever isn't in it. The members of a chosen class needn't be chosen themselves.
  const people = [taught.teacher, ...taught.students].flatMap((person) => {
    const found = person && findPerson(service, provider, person);
    if (!found) return [];
    const { person_id } = found;
    const role = person === taught.teacher ? "teacher" : "student";
    if (connects(copy, taught, person)) {
      db.put("class_member", { class_id, person_id, role, join_date, leave_date: null, is_guest: null });
    }
    return person_id;
  });
  if (isFull) {
    // Ends the membership of whoever is in the class but not in the roster's list, however they
    // came in. The moment of this run serves as their leaving date.
    db.run(
      `UPDATE class_member SET leave_date = @join_date WHERE class_id = @class_id AND leave_date IS NULL
         AND person_id NOT IN (SELECT value FROM json_each(@people))`,
      { class_id, join_date, people: JSON.stringify(people) },
    );
  }
  return people.length;
}
