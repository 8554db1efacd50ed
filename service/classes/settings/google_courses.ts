import {
  MOST_COURSES,
  type GoogleCourse,
  type GoogleStudent,
  type ImportedClasses,
  type UpdatedClass,
} from "../../../src/core/records/google_courses";
import { readName, tidyName, wholeName } from "../../../src/core/shared/names";
import { findNamesakes } from "../../../src/core/shared/namesakes";
import { keepForSchool, replaceWaysIn } from "../../accounts/ways_in";
import type { Database } from "../../database/database";
import type { ApiRequest } from "../../http/api";
import { overtaken, refused } from "../../http/errors";
import type { PersonSession } from "../../rights";
import { isAwaited } from "../../people/awaited";
import { changedClassSettings } from "../../people/class_settings";
import { awaitGoogleStudents } from "../../people/google_roster";
import { addStudents, refuseFullClass, studentsToBring } from "../../people/membership";
import { isOnlyStudent } from "../../people/only_student";
import { list } from "../../http/record_list";
import { managedClass } from "../../people/requested_class";
import { managesStudent } from "../../people/rights";
import type { PersonRow } from "../../people/rows";
import { Parameters } from "../../http/parameters";
import { givenClassName } from "./edit_class";
import { addClass, schoolOfNewClass } from "./new_class";
import { newStudents } from "../students/new_students";

/** As the page sends it, with the grade that the teacher chose. */
type Course = Partial<GoogleCourse> & { gradeLevel?: string };

interface Roster {
  class_id: string;
  emails: string[];
  /** Who is in the class already. */
  present: PersonRow[];
}

/** A class for each course, all or none. */
export function importGoogleCourses(request: ApiRequest<PersonSession>): ImportedClasses {
  const { service, db, parameters, session } = request;
  const orgId = schoolOfNewClass(request);
  const { courses } = (parameters.record("courses") ?? {}) as { courses?: Course[] };
  if (!Array.isArray(courses) || !courses.length || courses.length > MOST_COURSES) {
    throw refused(`Please choose up to ${MOST_COURSES} courses.`);
  }
  return db.transaction(() => {
    const classes = courses.map((course) => {
      const name = givenClassName(String(course.normalizedName ?? course.name ?? ""));
      refuseImported(db, session.personId, String(course.id ?? ""));
      const settings = changedClassSettings(
        new Parameters([
          ["student_sign_in_mode_v2", "google"],
          ["grade_level", course.gradeLevel],
        ]),
      );
      const class_id = addClass(service, session.personId, { name, orgId, settings });
      db.change("class", { class_id, google_course_id: String(course.id ?? "") });
      return { class_id, name };
    });
    const rosters = classes.map(({ class_id }, index) => ({ class_id, course: courses[index]! }));
    return { ...list(classes), awaited: addRosters(request, orgId, rosters) };
  });
}

/** Takes over the name and the new students. Whoever has left the course stays: their work would leave with them. */
export function updateFromGoogleCourse(request: ApiRequest<PersonSession>): UpdatedClass {
  const { db, parameters } = request;
  const { class_id, org_id, google_course_id } = managedClass(request);
  const course = (parameters.record("course") ?? {}) as Course;
  if (google_course_id === null || google_course_id !== String(course.id)) {
    throw overtaken("This class belongs to another Google course.");
  }
  const name = givenClassName(String(course.normalizedName ?? course.name ?? ""));
  return db.transaction(() => {
    db.change("class", { class_id, class_name: name });
    return { name, awaited: addRosters(request, org_id, [{ class_id, course }]) };
  });
}

/** A second class would split its students' work. */
function refuseImported(db: Database, teacherId: string, courseId: string): void {
  const present = db.get<{ class_name: string }>(
    `SELECT class_name FROM class_teacher JOIN class USING (class_id)
     WHERE google_course_id = @courseId AND person_id = @teacherId AND archive_date IS NULL`,
    { courseId, teacherId },
  );
  if (present) {
    throw overtaken(
      "You have this course already.",
      `It is your class ${present.class_name}, whose settings take over new students from Google.`,
    );
  }
}

/**
 * The lists come from the page, which may have made them up. So an account that the teacher couldn't bring otherwise is left
 * alone: its owner joins when they have signed in at Google. Everybody else becomes a new student, who signs in the same way.
 * Answers who is still to come.
 */
function addRosters(
  request: ApiRequest<PersonSession>,
  orgId: string | null | undefined,
  classes: { class_id: string; course: Course }[],
): string[] {
  const { service, db, session } = request;
  const named = new Map<string, GoogleStudent>();
  const rosters = classes.map(({ class_id, course: { students } }): Roster => {
    const emails = new Set<string>();
    for (const student of Array.isArray(students?.objects) ? students.objects : []) {
      const email = String(student?.profile?.emailAddress ?? "")
        .trim()
        .toLowerCase();
      if (!email) continue;
      emails.add(email);
      named.set(email, student);
    }
    refuseFullClass(emails.size);
    return { class_id, emails: [...emails], present: studentsOf(db, class_id) };
  });
  const owners = knownOwners(db, named);
  for (const roster of rosters) findRenamed(request, roster, named, owners);
  const brought = studentsToBring(db, session.personId, orgId, [...owners.values()]);
  const unknown = [...named].filter(([email]) => !owners.has(email));
  const newIds = newStudents(
    service,
    unknown.map(([email, student]) => ({ ...namesOf(student), email })),
  );
  for (const [index, id] of newIds.entries()) {
    owners.set(unknown[index]![0], id);
    brought.add(id);
  }
  const awaited = new Set<string>();
  for (const { class_id, emails, present } of rosters) {
    const here = new Set(present.map(({ person_id }) => person_id));
    const isBrought = (email: string) => [here, brought].some((ids) => ids.has(owners.get(email)!));
    addStudents(
      service,
      class_id,
      emails.filter(isBrought).map((email) => owners.get(email)!),
    );
    const others = emails.filter((email) => !isBrought(email));
    for (const email of awaitGoogleStudents(service, class_id, others)) awaited.add(email);
  }
  return Array.from(awaited, (email) => wholeName(namesOf(named.get(email)!)));
}

/** By address, or by Google's own id for them: addresses change when somebody marries, or a school moves. */
function knownOwners(db: Database, named: Map<string, GoogleStudent>): Map<string, string> {
  const owners = new Map(
    db
      .all<{ email: string; person_id: string }>(
        "SELECT email, person_id FROM known_address WHERE email IN (SELECT value FROM json_each(@emails)) ORDER BY is_present",
        { emails: JSON.stringify([...named.keys()]) },
      )
      .map(({ email, person_id }) => [email.toLowerCase(), person_id]),
  );
  const others = new Map(
    [...named]
      .filter(([email]) => !owners.has(email))
      .map(([email, { userId, profile }]) => [String(userId ?? profile.id), email]),
  );
  const known = db.all<{ outside_id: string; person_id: string }>(
    `SELECT outside_id, person_id FROM former_google WHERE outside_id IN (SELECT value FROM json_each(@ids))
     UNION ALL SELECT outside_id, person_id FROM outside_id JOIN person ON person_id = owner_id
     WHERE provider = 'google' AND outside_id IN (SELECT value FROM json_each(@ids))`,
    { ids: JSON.stringify([...others.keys()]) },
  );
  const nameOf = (email: string) => wholeName(namesOf(named.get(email)!));
  const listed = new Map(Array.from(owners, ([email, id]) => [id, nameOf(email)]));
  for (const { outside_id, person_id } of known) {
    const email = others.get(outside_id)!;
    // Two accounts of one child have one name. Who once came into a classmate's, by a mistyped address, is somebody else.
    if ([undefined, nameOf(email)].includes(listed.get(person_id))) owners.set(email, person_id);
  }
  return owners;
}

function studentsOf(db: Database, classId: string): PersonRow[] {
  return db.all(
    "SELECT person.* FROM class_student JOIN person USING (person_id) WHERE class_id = @classId AND NOT is_sample",
    { classId },
  );
}

/** Who is in the class by an address that its course has no more, and in the course by one that nobody has here. */
function findRenamed(
  request: ApiRequest<PersonSession>,
  { class_id, emails, present }: Roster,
  named: Map<string, GoogleStudent>,
  owners: Map<string, string>,
): void {
  const unknown = emails.filter((email) => !owners.has(email));
  const names = unknown.map((email) => wholeName(namesOf(named.get(email)!)));
  const listed = new Set(emails.map((email) => owners.get(email)));
  const others = present.filter(({ person_id }) => !listed.has(person_id));
  for (const [place, student] of findNamesakes(names, others).entries()) {
    if (!student) continue;
    const email = unknown[place]!;
    owners.set(email, student.person_id);
    // Who signs in with something else keeps that. If it was their former account at Google, the new one finds the class.
    if (!takeAddress(request, student, email)) awaitGoogleStudents(request.service, class_id, [email]);
  }
}

/** Whoever has no account yet, or has never come to it, does so with the address that they have at Google now. */
function takeAddress(
  { service, db, session }: ApiRequest<PersonSession>,
  { person_id, email: former, account_type }: PersonRow,
  email: string,
): boolean {
  const isFree = former === null ? account_type === null : isAwaited(db, person_id);
  if (!isFree || !isOnlyStudent(db, person_id) || !managesStudent(db, session.personId, person_id)) {
    return false;
  }
  keepForSchool(service, session.personId, person_id);
  replaceWaysIn(service, person_id, { email });
  return true;
}

function namesOf({ profile }: GoogleStudent) {
  const { givenName, familyName, fullName } = profile?.name ?? {};
  const [first_name, last_name] = [givenName, familyName].map((name) => tidyName(String(name ?? "")));
  if (first_name || last_name) return { first_name: first_name!, last_name: last_name! };
  return readName(String(fullName ?? "Student"));
}
