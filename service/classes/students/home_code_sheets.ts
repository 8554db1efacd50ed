import type { HomeCodeFormat } from "../../../src/core/records/class_students";
import { mailTable, useTableLink } from "../../accounts/mailed_tables";
import { inSlices } from "../../core/slices";
import type { Database } from "../../database/database";
import { csvLine, csvReply } from "../../files/csv";
import type { ApiRequest } from "../../http/api";
import { ServiceError } from "../../http/errors";
import { nextTurn } from "../../pauses";
import { allow, type PersonSession } from "../../rights";
import { administeredSchool } from "../../people/administered_school";
import { IS_ONLY_STUDENT } from "../../people/only_student";
import { classesOfStudent } from "../../people/present_class";
import { orgRow, personRow, type ClassRow } from "../../people/rows";
import { managedClass } from "../../people/requested_class";
import { administersSchool, allowManaging, managesClass } from "../../people/rights";
import type { Service } from "../../service";
import { endHomeCodes, newHomeCode } from "../../people/home_codes";
import { changeSchoolSettings, presentOrgSummary, schoolSettings } from "../../people/school_settings";
import { printHomeCodes } from "./home_code_pdf";

/** Sheets and tables with new codes for signing in at home. The browser opens them itself. */

type CodeRequest = ApiRequest<PersonSession>;

interface Recipient {
  person_id: string;
  display_name: string;
  first_name: string;
  last_name: string;
  org_person_id: string | null;
  class_id: string;
  class_name: string;
}

/** Codes between which others are served. */
const BATCH = 200;

export function classHomeCodes(request: CodeRequest): Promise<Response> {
  refuseForeignPages(request);
  const row = managedClass(request);
  allow(mayGetCodes(request, row));
  return answer(
    request,
    row.class_name,
    recipients(request.db, "class_id = @classId", { classId: row.class_id }),
  );
}

export function studentHomeCodes(request: CodeRequest): Promise<Response> {
  refuseForeignPages(request);
  const { db, parameters } = request;
  const personId = parameters.text("student_id");
  allowManaging(db, request.session.personId, personId);
  allow(classesOfStudent(db, personId).some((row) => mayGetCodes(request, row)));
  return answer(
    request,
    personRow(db, personId)!.display_name,
    recipients(db, "person_id = @personId", { personId }),
  );
}

/** Of everybody whom the teacher teaches. */
export async function teacherHomeCodes(request: CodeRequest): Promise<Response> {
  refuseForeignPages(request);
  const { db, session } = request;
  const classes = db
    .all<ClassRow>(
      `SELECT class.* FROM class_teacher JOIN class USING (class_id)
       WHERE person_id = @personId AND archive_date IS NULL ORDER BY folded(class_name)`,
      { personId: session.personId },
    )
    .filter((row) => mayGetCodes(request, row));
  const classIds = classes.map(({ class_id }) => class_id);
  return answer(request, "Kivora", await recipientsIn(db, classIds));
}

/** A whole school's come by mail. */
export function mailSchoolHomeCodes(request: CodeRequest): void {
  mailTable(request, "home_codes", "/api/auth/home_student_login_codes/download", {
    subject: "Your Home Learning Student Codes",
    text: "Download the codes of all students in your school with the link below.",
  });
}

export async function schoolHomeCodes(request: CodeRequest): Promise<Response> {
  const { db } = request;
  const classIds = db.column("SELECT class_id FROM class WHERE org_id = @orgId ORDER BY folded(class_name)", {
    orgId: useTableLink(request, "home_codes"),
  });
  return answer(request, "Kivora", await recipientsIn(db, classIds));
}

export function endHomeCodesOfClass(request: CodeRequest): void {
  const { service, db } = request;
  const { class_id } = managedClass(request);
  for (const { person_id } of recipients(db, "class_id = @class_id", { class_id }))
    endHomeCodes(service, person_id);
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
  const org = orgRow(db, org_id)!;
  return { org: { ...presentOrgSummary(org), [name]: isAllowed } };
}

function mayGetCodes({ db, session }: CodeRequest, { class_id, org_id }: ClassRow): boolean {
  const org = orgRow(db, org_id);
  return (
    managesClass(db, session.personId, class_id) &&
    (!org ||
      schoolSettings(org).allow_home_student_login_code_generation ||
      administersSchool(db, session.personId, org_id))
  );
}

function recipients(db: Database, condition: string, values: Record<string, string>): Recipient[] {
  return db.all<Recipient>(
    `SELECT person.*, class_id, class_name FROM home_class JOIN class USING (class_id) JOIN person USING (person_id)
     WHERE archive_date IS NULL AND NOT is_sample AND ${IS_ONLY_STUDENT}
       AND ${condition}
     GROUP BY person_id ORDER BY folded(class_name), folded(display_name)`,
    values,
  );
}

/** Class by class, so that others are answered meanwhile. Who is in several gets one code. */
async function recipientsIn(db: Database, classIds: string[]): Promise<Recipient[]> {
  const people = new Map<string, Recipient>();
  await inSlices(classIds, (classId) => {
    for (const student of recipients(db, "class_id = @classId", { classId })) {
      if (!people.has(student.person_id)) people.set(student.person_id, student);
    }
  });
  return [...people.values()];
}

/** The cookie of the sign-in comes along when another page opens these addresses, and each visit makes codes. */
function refuseForeignPages({ context }: CodeRequest): void {
  allow(context.req.header("sec-fetch-site") !== "cross-site");
}

async function answer(
  { service, parameters, session }: CodeRequest,
  title: string,
  people: Recipient[],
): Promise<Response> {
  if (!people.length) throw new ServiceError(404, "There are no students to make codes for.");
  const format = parameters.optionalText("format") as HomeCodeFormat | undefined;
  if (format === "pdf") {
    // Loaded with the first sheet: its fonts take longer than the rest of the service.
    const pdf = await printHomeCodes(service, title, withNewCodes(service, people, session.personId));
    return new Response(pdf, {
      headers: {
        "cache-control": "no-store",
        "content-type": "application/pdf",
        "content-disposition": `inline; filename*=UTF-8''${encodeURIComponent(`${title} Home Learning Codes.pdf`)}`,
      },
    });
  }
  return csvReply(`${title} Home Learning Codes`, codeTable(service, people, session.personId));
}

async function* codeTable(service: Service, people: Recipient[], giverId: string): AsyncGenerator<string> {
  // The first character tells spreadsheets that names may hold any letter.
  yield `\uFEFF${csvLine(["Class", "First Name", "Last Name", "Student ID", "Home Learning Code"])}`;
  for (let start = 0; start < people.length; start += BATCH) {
    const rows = withNewCodes(service, people.slice(start, start + BATCH), giverId);
    yield rows
      .map(({ class_name, first_name, last_name, display_name, org_person_id, code }) =>
        csvLine([class_name, first_name || display_name, last_name, org_person_id ?? "", code]),
      )
      .join("");
    await nextTurn();
  }
}

function withNewCodes(
  service: Service,
  people: Recipient[],
  giverId: string,
): (Recipient & { code: string })[] {
  return service.db.transaction(() =>
    people.map((person) => {
      const { person_id, class_id } = person;
      return { ...person, code: newHomeCode(service, person_id, class_id, giverId) };
    }),
  );
}
