/*
 * Finds, adds and presents the students of one school, and lists its classes with their teachers.
 * Searching and adding begin with visibleSchool, which settles the school, checks the right to see
 * it and tells whether an administrator asks. That flag then decides in presentSchoolStudent how
 * much of a student goes out, while isOf keeps the classes of other schools out of the reply. The
 * class list takes another path and demands an administrator outright. Adding a student checks the
 * ID and writes the rows within one transaction.
 */
import {
  STUDENT_ID_TAKEN,
  type SchoolClasses,
  type SchoolStudent,
  type SchoolStudentMatch,
} from "../../../src/core/records/class_students";
import type { StudentFamilyMember } from "../../../src/core/records/class_info";
import { readName, tidyName, wholeName } from "../../../src/core/shared/names";
import { folded } from "../../../src/core/shared/search_text";
import { checkedStudentEmail, checkedPassword } from "../../accounts/sign_up";
import type { Database } from "../../database/database";
import { grouped } from "../../database/grouped";
import type { ApiRequest } from "../../http/api";
import { gone, overtaken, ServiceError } from "../../http/errors";
import { hashInBackground } from "../../passwords";
import { allow, type PersonSession } from "../../rights";
import { classSettings } from "../../people/class_settings";
import { classesOfStudent, presentStudent } from "../../people/present_class";
import { belongsToSchool } from "../../people/listed_teachers";
import { list } from "../../http/record_list";
import { classRow, personRow, type ClassRow, type PersonRow } from "../../people/rows";
import { administersSchool, worksAtSchool } from "../../people/rights";
import { holderOfStudentId, LONGEST_STUDENT_ID } from "../../people/student_ids";
import type { Service } from "../../service";
import { familyOfStudent } from "../families/members";
import { newStudent } from "./new_students";

/** The students of a school, for its administrators and, with less of each, for its teachers. */

const MOST_MATCHES = 10;

/** Before somebody is added a second time. */
export function findStudents(request: ApiRequest<PersonSession>): SchoolStudentMatch {
  const { service, db, parameters } = request;
  const { orgId, isAdministrator } = visibleSchool(request);
  // A match by ID or address is taken as the same person and ends the search. Names are compared
  // when neither finds anybody, as namesakes are merely candidates to choose from.
  const same = findSchoolStudent(db, orgId, {
    studentId: parameters.optionalText("student_org_id")?.trim(),
    email: parameters.optionalText("student_email")?.trim(),
  });
  const present = (row: PersonRow) => presentSchoolStudent(service, row, isAdministrator, isOf(orgId));
  if (same) return { student: present(same) };
  const name = folded(wholeName(readName(parameters.optionalText("student_name") ?? "")));
  // With no name either, the reply has neither student nor student_list.
  if (!name) return {};
  // Names must be equal once folded, not just alike. A student shown as "Emmi" with the names Emma
  // and Smith is still found as "Emma Smith", through the second comparison. The SQL function has
  // to fold as the imported one does, or equal names would miss each other.
  const similar = db.all<PersonRow>(
    `SELECT person.* FROM home_school JOIN person USING (person_id)
     WHERE org_id = @orgId AND (folded(person.display_name) = @name OR folded(first_name || ' ' || last_name) = @name)
     ORDER BY create_date LIMIT @most`,
    { orgId, name, most: MOST_MATCHES },
  );
  return { student_list: similar.map(present) };
}

/** Whom the school knows by an id or an address. */
export function findSchoolStudent(
  db: Database,
  orgId: string,
  { studentId, email }: { studentId?: string; email?: string },
): PersonRow | undefined {
  // One match is enough, and the sort settles a conflict. If one student has the ID and another
  // the address, the comparison gives 1 for the first and 0 or NULL for the second, so LIMIT 1
  // keeps the holder of the ID. Addresses are looked up in known_address rather than in the
  // person's own email field.
  return db.get<PersonRow>(
    // Read in this order, as the indexes know the person.
    `SELECT person.* FROM person CROSS JOIN home_school USING (person_id)
     WHERE org_id = @orgId AND (org_person_id = @studentId
       OR person_id IN (SELECT person_id FROM known_address WHERE email = @email))
     ORDER BY org_person_id = @studentId DESC LIMIT 1`,
    { orgId, studentId, email },
  );
}

export async function createSchoolStudent(
  request: ApiRequest<PersonSession>,
): Promise<{ student: SchoolStudent }> {
  const { service, db, parameters } = request;
  const { orgId, isAdministrator } = visibleSchool(request);
  const names = {
    first_name: tidyName(parameters.text("first_name")),
    last_name: parameters.optionalText("last_name"),
  };
  const org_person_id = parameters.optionalText("student_org_id", LONGEST_STUDENT_ID)?.trim();
  const email = parameters.optionalText("email");
  // Hashing is awaited before the transaction, whose callback runs without a pause. Other requests
  // may be served meanwhile, so what depends on the database is checked afterwards.
  const password_hash = parameters.has("password")
    ? await hashInBackground(checkedPassword(parameters, "password"))
    : undefined;
  const personId = db.transaction(() => {
    // Checked in the transaction that also adds the student, so that no other request can take the
    // ID in between. A blank ID skips the check.
    if (org_person_id) refuseTakenId(db, orgId, org_person_id);
    const person_id = newStudent(service, {
      ...names,
      last_name: tidyName(names.last_name ?? ""),
      org_person_id,
      password_hash,
      email: email && checkedStudentEmail(service, email),
    });
    // Read back from the stored row, because newStudent settles the display name and the school's
    // own record takes the same one.
    const { display_name } = personRow(db, person_id)!;
    db.put("org_student", { org_id: orgId, person_id, display_name });
    return person_id;
  });
  return { student: presentSchoolStudent(service, personRow(db, personId)!, isAdministrator, isOf(orgId)) };
}

/** Two students of a school never share an id. */
export function refuseTakenId(db: Database, orgId: string, studentId: string, ownerId?: string): void {
  const holder = holderOfStudentId(db, orgId, studentId, ownerId);
  // Compared with undefined and not for truth: a holder with an empty name still holds the ID.
  if (holder === undefined) return;
  throw new ServiceError(
    STUDENT_ID_TAKEN,
    "This student ID is taken.",
    `${holder} has the ID ${studentId} already.`,
  );
}

export function schoolClasses({ db, parameters, session }: ApiRequest<PersonSession>): SchoolClasses {
  const orgId = parameters.text("org_id");
  allow(administersSchool(db, session.personId, orgId));
  const classes = db.all<{ id: string; class_name: string; settings: string }>(
    `SELECT class_id AS id, class_name, settings FROM class WHERE org_id = @orgId AND archive_date IS NULL
     ORDER BY counted(folded(class_name))`,
    { orgId },
  );
  // One row for each pair of teacher and class. Somebody who teaches three classes comes three
  // times here and is listed in three classes, but has one entry in teachers_map, where equal keys
  // fall together. A class without teachers gets an empty list.
  const teachers = db.all<PersonRow & { class_id: string }>(
    `SELECT person.*, class_id FROM class JOIN class_teacher USING (class_id) JOIN person USING (person_id)
     WHERE org_id = @orgId AND archive_date IS NULL ORDER BY join_date`,
    { orgId },
  );
  const teachersByClass = grouped(teachers, ({ class_id }) => class_id);
  return {
    classes: classes.map(({ id, class_name, settings }) => ({
      id,
      class_name,
      grade_level: classSettings(settings).grade_level,
      teachers: (teachersByClass.get(id) ?? []).map(({ person_id }) => person_id),
    })),
    teachers_map: Object.fromEntries(
      teachers.map(({ person_id, first_name, last_name, display_name }) => [
        person_id,
        { first_name, last_name, display_name },
      ]),
    ),
  };
}

/** The school that a request names, by itself or as that of a class. */
export function visibleSchool({ db, parameters, session }: ApiRequest<PersonSession>) {
  // The class is looked at when no org_id was sent; if both come, org_id wins. A class without a
  // school, or one that isn't found, ends in the refusal below.
  const orgId = parameters.optionalText("org_id") ?? classRow(db, parameters.text("class_id"))?.org_id;
  if (!orgId) throw gone("This class belongs to no school.");
  allow(worksAtSchool(db, session.personId, orgId));
  // Having passed worksAtSchool isn't enough: whoever doesn't belong to the school is turned away
  // here, with words that say whom to ask.
  refuseGuest(db, session.personId, orgId);
  return { orgId, isAdministrator: administersSchool(db, session.personId, orgId) };
}

/** Whom a colleague has invited as a co-teacher looks after that class, and finds nobody else of the school. */
export function refuseGuest(db: Database, teacherId: string, orgId: string): void {
  if (belongsToSchool(db, teacherId, orgId)) return;
  throw overtaken(
    "You are not able to add students to this class.",
    "Please contact a teacher or administrator in the school to add students to this class.",
  );
}

/** Whoever looks at a school finds a student's classes there: nobody at the school can open those of others. */
export const isOf =
  (orgId: string) =>
  ({ org_id }: Pick<ClassRow, "org_id">) =>
    org_id === orgId;

/** With the classes that whoever asks may know of. */
export function presentSchoolStudent(
  service: Service,
  row: PersonRow,
  isWhole: boolean,
  isShown: (row: Pick<ClassRow, "class_id" | "org_id">) => boolean,
): SchoolStudent {
  const { db } = service;
  const { person_id } = row;
  // Filtered once, before anything is built, so that attends_ids and attends name the same
  // classes.
  const classes = classesOfStudent(db, person_id).filter(isShown);
  const student = {
    ...presentStudent(service, row, true),
    attends_ids: classes.map(({ class_id }) => class_id),
  };
  const { first_name, last_name, display_name, org_person_id, email, is_sample_student, attends_ids } =
    student;
  const schools = db.all<{ org_id: string; archive_date: number | null }>(
    "SELECT * FROM org_student WHERE person_id = @person_id",
    { person_id },
  );
  // The two lists exclude each other: a school with archive_date null is active, one with a date
  // is archived. Rows for A with null and B with a date give A to the first list and B to the
  // second.
  const schoolsWhere = (isArchived: boolean) =>
    schools.filter(({ archive_date }) => (archive_date !== null) === isArchived).map(({ org_id }) => org_id);
  // Teachers get the fields named here, administrators whatever presentStudent returns. A field
  // added there therefore reaches administrators by itself, and teachers once it is named here,
  // too. For teachers archived_attends is missing altogether rather than empty, as spreading false
  // adds nothing.
  return {
    ...(isWhole
      ? student
      : {
          person_id,
          display_name,
          first_name,
          last_name,
          org_person_id,
          email,
          is_sample_student,
          attends_ids,
        }),
    attends: list(
      classes.map(({ class_id, class_name, settings }) => ({
        class_id,
        name: class_name,
        grade_level: classSettings(settings).grade_level,
      })),
    ),
    ...(isWhole && { archived_attends: list(archivedClasses(db, person_id).filter(isShown)) }),
    parents: list(isWhole ? familyOfStudent(db, person_id) : namesOfFamily(db, person_id)),
    class_code_student: row.email === null,
    student_active_org_ids: schoolsWhere(false),
    student_archived_org_ids: schoolsWhere(true),
  };
}

/** Their addresses, and the ids that open invitations, are for those who look after the student. */
function namesOfFamily(db: Database, studentId: string): StudentFamilyMember[] {
  // The order is that in which the parents were connected; names settle equal times.
  return db.all(
    `SELECT person_id, display_name FROM connected_family JOIN person ON person_id = parent_id
     WHERE child_id = @studentId ORDER BY connected_family.create_date, display_name`,
    { studentId },
  );
}

/**
 * The org_id comes along for the filter of presentSchoolStudent, which decides by it whether a
 * class may be shown.
 */
function archivedClasses(
  db: Database,
  studentId: string,
): { class_id: string; name: string; org_id: string | null }[] {
  return db.all(
    `SELECT class_id, class_name AS name, org_id FROM class_student JOIN class USING (class_id)
     WHERE person_id = @studentId AND archive_date IS NOT NULL
     ORDER BY class.create_date`,
    { studentId },
  );
}
