/*
 * Makes new home codes for the students of a class, a teacher or a school, or for one student, and
 * sends them as a PDF or a table. Each way in settles which classes count; studentsOf then reads
 * the students and notes why somebody gets no code, and studentsIn joins several classes without
 * naming anybody twice. From there answer picks the format, and withNewCodes makes the codes as
 * the last step, so a refused request makes none. Other functions end codes or decide whether a
 * school's teachers may get them.
 */
import type { HomeCodeFormat } from "../../../src/core/records/class_students";
import { wholeName } from "../../../src/core/shared/names";
import { mailTable, useTableLink } from "../../accounts/mailed_tables";
import { inSlices } from "../../core/slices";
import type { Database } from "../../database/database";
import { csvLine, csvReply } from "../../files/csv";
import { savedAs } from "../../files/saved_as";
import type { ApiRequest } from "../../http/api";
import { gone } from "../../http/errors";
import { nextTurn } from "../../pauses";
import { allow, type PersonSession } from "../../rights";
import { administeredSchool } from "../../people/administered_school";
import { childNames, repeatedIn, type ChildName } from "../../people/families/child_names";
import { giverOf } from "../../people/given";
import { IS_ONLY_STUDENT } from "../../people/only_student";
import { classesOfStudent } from "../../people/present_class";
import { orgRow, personRow, type ClassRow } from "../../people/rows";
import { managedClass, runningClass } from "../../people/requested_class";
import { administersSchool, allowManaging, managesClass, whoLooksAfter } from "../../people/rights";
import type { Service } from "../../service";
import { endHomeCodes, newHomeCode } from "../../people/home_codes";
import { changeSchoolSettings, presentOrgSummary, schoolSettings } from "../../people/school_settings";
import { printHomeCodes } from "./home_code_pdf";

/** Sheets and tables with new codes for signing in at home. The browser opens them itself. */

type CodeRequest = ApiRequest<PersonSession>;

interface Student extends ChildName {
  person_id: string;
  display_name: string;
  first_name: string;
  last_name: string;
  org_person_id: string | null;
  class_id: string;
  class_name: string;
  /** Why there is no code for them. */
  reason: string | null;
}

/**
 * The code may also be a sentence that says why there is none; reason tells which of the two it
 * is.
 */
type CodeLine = Student & { code: string };

/**
 * The keys are the words that the CASE in studentsOf yields. A new word there needs an entry here,
 * as withNewCodes calls what it finds without checking.
 */
const REASONS: Record<string, (db: Database, personId: string) => string> = {
  adult: () => "This account isn't only a student's.",
  school: () => "Only their school gives them a code.",
  guest: whoLooksAfter,
};

/** Codes between which others are served. */
const BATCH = 200;

export function classHomeCodes(request: CodeRequest): Promise<Response> {
  refuseForeignPages(request);
  const row = runningClass(request);
  allow(mayGetCodes(request, row));
  return answer(request, row.class_name, studentsOf(request.db, row.class_id));
}

export async function studentHomeCodes(request: CodeRequest): Promise<Response> {
  refuseForeignPages(request);
  const { db, parameters } = request;
  const personId = parameters.text("student_id");
  allowManaging(db, request.session.personId, personId);
  // Managing the student doesn't suffice: at least one of their classes must also allow codes. The
  // classes that don't are left out, so no code is made in their name.
  const classes = classesOfStudent(db, personId).filter((row) => mayGetCodes(request, row));
  allow(classes.length > 0);
  return answer(request, personRow(db, personId)!.display_name, await studentsIn(db, classes, personId));
}

/** Of everybody whom the teacher teaches. */
export async function teacherHomeCodes(request: CodeRequest): Promise<Response> {
  refuseForeignPages(request);
  const { db, session } = request;
  const classes = db
    .all<ClassRow>(
      `SELECT class.* FROM class_teacher JOIN class USING (class_id)
       WHERE person_id = @personId AND archive_date IS NULL ORDER BY counted(folded(class_name))`,
      { personId: session.personId },
    )
    .filter((row) => mayGetCodes(request, row));
  return answer(request, "Kivora", await studentsIn(db, classes));
}

/** A whole school's come by mail. */
export function mailSchoolHomeCodes(request: CodeRequest): void {
  // The name "home_codes" ties this link to schoolHomeCodes, which redeems it under the same name.
  // No code is made until the download.
  mailTable(request, "home_codes", "/api/auth/home_student_login_codes/download", {
    subject: "Your Home Learning Student Codes",
    text: "Download the codes of all students in your school with the link below.",
  });
}

export async function schoolHomeCodes(request: CodeRequest): Promise<Response> {
  const { db } = request;
  // The school comes from the link and not from a parameter, and mayGetCodes isn't asked again.
  // Nor is refuseForeignPages, which would turn away a link opened from a mail page on another
  // site.
  const classes = db.all<ClassRow>(
    "SELECT * FROM class WHERE org_id = @orgId AND archive_date IS NULL ORDER BY counted(folded(class_name))",
    { orgId: useTableLink(request, "home_codes") },
  );
  return answer(request, "Kivora", await studentsIn(db, classes));
}

export function endHomeCodesOfClass(request: CodeRequest): void {
  const { service, db } = request;
  const { class_id } = managedClass(request);
  // Taken from home_class, the same source by which studentsOf tells guests, so the codes of
  // students who are guests in this class go on.
  const managed = db.column("SELECT person_id FROM home_class WHERE class_id = @class_id", { class_id });
  for (const personId of managed) endHomeCodes(service, personId);
}

export function endHomeCodesOfStudent({ service, db, parameters, session }: CodeRequest): void {
  const studentId = parameters.text("student_id");
  allowManaging(db, session.personId, studentId);
  endHomeCodes(service, studentId);
}

/** Whether the teachers of a school get codes, or only its administrators. */
export function letTeachersGetCodes(request: CodeRequest) {
  const { db, parameters } = request;
  const org_id = administeredSchool(request);
  const name = "allow_home_student_login_code_generation";
  const isAllowed = parameters.flag(name);
  changeSchoolSettings(db, org_id, { [name]: isAllowed });
  // Read again after the change, so that the summary is built from what is now stored.
  const org = orgRow(db, org_id)!;
  return { org: { ...presentOrgSummary(org), [name]: isAllowed } };
}

/**
 * Managing the class is required in each case. A class without a school needs nothing more; in a
 * school either the setting must be on or the teacher be an administrator. With the setting off, a
 * teacher is refused and an administrator who manages the class isn't.
 */
function mayGetCodes({ db, session }: CodeRequest, { class_id, org_id }: ClassRow): boolean {
  const org = orgRow(db, org_id);
  return (
    managesClass(db, session.personId, class_id) &&
    (!org ||
      schoolSettings(org).allow_home_student_login_code_generation ||
      administersSchool(db, session.personId, org_id))
  );
}

/** A school also decides for its students who are in a class of its teachers outside of it. */
function studentsOf(db: Database, classId: string, personId?: string): Student[] {
  const names = childNames(db, classId);
  // The first CASE that fits wins, and null means that a code can be made. An adult who is also a
  // guest is thus told about the account. In SQLite a JSON false reads as 0, while a missing
  // setting gives NULL, which doesn't equal 0: a school that never decided doesn't hold its
  // students back. Without a personId the comparison with person_id itself lets the whole class
  // through.
  const students = db.all<Omit<Student, keyof ChildName>>(
    `SELECT person.*, class_id, class_name, CASE
       WHEN NOT ${IS_ONLY_STUDENT} THEN 'adult'
       WHEN NOT EXISTS (SELECT 1 FROM home_class AS home
         WHERE home.class_id = own.class_id AND home.person_id = own.person_id) THEN 'guest'
       WHEN class.org_id IS NULL AND EXISTS (SELECT 1 FROM org_student JOIN org USING (org_id)
         WHERE org_student.person_id = own.person_id AND org_student.archive_date IS NULL
           AND org.settings ->> 'allow_home_student_login_code_generation' = 0) THEN 'school' END AS reason
     FROM class_student AS own JOIN class USING (class_id) JOIN person USING (person_id)
     WHERE class_id = @classId AND person_id = ifnull(@personId, person_id)
       AND class.archive_date IS NULL AND NOT is_sample
     ORDER BY folded(display_name)`,
    { classId, personId },
  );
  const isRepeated = repeatedIn(students.map(wholeName));
  return students.map((student) => {
    const child = names.get(student.person_id)!;
    // In tables two Emmas Smith are who they are in class, or a home would get the other one's code.
    const isToldApart = isRepeated(wholeName(student)) && !child.mark;
    // Sheets print name, but tables print first_name and last_name, so the distinguishing name has
    // to go into those as well. The last name is emptied, or it would stand there twice. With a
    // mark the names stay as they are.
    return { ...student, ...child, ...(isToldApart && { first_name: child.name, last_name: "" }) };
  });
}

/** Class by class, so that others are answered meanwhile. Who is in several gets one code. */
async function studentsIn(
  db: Database,
  classes: Pick<ClassRow, "class_id">[],
  personId?: string,
): Promise<Student[]> {
  const students = new Map<string, Student>();
  await inSlices(classes, ({ class_id }) => {
    for (const student of studentsOf(db, class_id, personId)) {
      // Replaces an entry until one without a reason is found. A guest in the first class who can
      // get a code in the second and third keeps the entry of the second, at the place of the
      // first, as a Map doesn't move a key that is set again. If no class allows a code, the
      // reason from the last one stands.
      if (students.get(student.person_id)?.reason !== null) students.set(student.person_id, student);
    }
  });
  return [...students.values()];
}

/** The cookie of the sign-in comes along when another page opens these addresses, and each visit makes codes. */
function refuseForeignPages({ context }: CodeRequest): void {
  // Only "cross-site" is refused. An address typed by hand sends "none" and passes, and so does a
  // request without the header.
  allow(context.req.header("sec-fetch-site") !== "cross-site");
}

async function answer(
  { service, parameters, session }: CodeRequest,
  title: string,
  people: Student[],
): Promise<Response> {
  if (!people.length) throw gone("There are no students to make codes for.");
  // The type is merely asserted, not checked: whatever isn't "pdf", also nothing at all, leads to
  // the table.
  const format = parameters.optionalText("format") as HomeCodeFormat | undefined;
  if (format === "pdf") {
    // Loaded with the first sheet: its fonts take longer than the rest of the service.
    const pdf = await printHomeCodes(service, title, withNewCodes(service, people, session.personId));
    // The sheet holds working codes, so no cache may keep it. "inline" lets the browser show it
    // for printing instead of saving it.
    return new Response(pdf, {
      headers: {
        "cache-control": "no-store",
        "content-type": "application/pdf",
        "content-disposition": savedAs(`${title} Home Learning Codes.pdf`, "inline"),
      },
    });
  }
  return csvReply(`${title} Home Learning Codes`, codeTable(service, people, session.personId));
}

/**
 * A generator runs as it is read, so codes are made piece by piece while the table is being sent.
 */
async function* codeTable(service: Service, people: Student[], personId: string): AsyncGenerator<string> {
  // The first character tells spreadsheets that names may hold any letter.
  yield `\uFEFF${csvLine(["Class", "First Name", "Last Name", "Student ID", "Home Learning Code"])}`;
  // With 450 people there are rounds of 200, 200 and 50, each with a transaction of its own. If
  // the reading stops after the first, those 200 codes have been made already.
  for (let start = 0; start < people.length; start += BATCH) {
    const rows = withNewCodes(service, people.slice(start, start + BATCH), personId);
    // Joined without a separator, as csvLine brings its own line end. Whoever has no first name is
    // listed by the display name.
    yield rows
      .map(({ class_name, first_name, last_name, display_name, org_person_id, code }) =>
        csvLine([class_name, first_name || display_name, last_name, org_person_id ?? "", code]),
      )
      .join("");
    await nextTurn();
  }
}

/** Or the words that stand in their place. */
function withNewCodes(service: Service, people: Student[], personId: string): CodeLine[] {
  const classIds = new Set(people.map(({ class_id }) => class_id));
  // Looked up once for each class rather than for each student: 200 students of two classes take
  // two lookups.
  const givers = new Map([...classIds].map((id) => [id, giverOf(service.db, personId, id)]));
  return service.db.transaction(() =>
    people.map((person) => {
      const { person_id, class_id, reason } = person;
      // A reason keeps newHomeCode from being called at all. Otherwise the code is made for the
      // class in the student's entry, which for somebody in several is the one that studentsIn
      // kept.
      const code = reason
        ? `No code: ${REASONS[reason]!(service.db, person_id)}`
        : newHomeCode(service, person_id, class_id, givers.get(class_id));
      return { ...person, code };
    }),
  );
}
