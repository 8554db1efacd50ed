/*
 * Mails links to CSV reports on students' posts and activities, and writes a report when its link
 * is opened. Asking for one seals the person, the schools and the clock into an address; nothing
 * is counted yet. Opening it unseals these, checks the person's rights afresh and streams the
 * lines, school by school and 200 rows at a time. Both queries take their counted columns from the
 * same SQL, so they need the same two time limits.
 */
import { PassThrough, Readable } from "node:stream";
import { APPROVAL_STATUS } from "../../../src/core/records/enums";
import { DAY, Days, daysOf } from "../../days";
import { csvLine } from "../../files/csv";
import type { ApiRequest } from "../../http/api";
import { gone, refused } from "../../http/errors";
import { nextTurn } from "../../pauses";
import { allow, type PersonSession } from "../../rights";
import { administeredSchool } from "../../people/administered_school";
import { personRow } from "../../people/rows";
import { administersSchool } from "../../people/rights";
import type { Service } from "../../service";
import { administeredDistrict } from "../../people/administered_district";

type Request = ApiRequest<PersonSession>;

interface Row {
  display_name: string;
  org_person_id: string | null;
  school: string;
  class_name?: string;
  last_sign_in: number | null;
  posts_day: number;
  posts_week: number;
  activities_done: number;
  activities_open: number;
}

/**
 * Used for posts and for answers alike, so a draft neither counts as a post nor closes an
 * activity.
 */
const IS_HANDED_IN = `is_listed = 1 AND approval_status != ${APPROVAL_STATUS.DRAFT}`;

/**
 * What a student has done in the last days, whenever it was assigned, and what of these days' activities is left.
 * Within one class or, without one, in all of them.
 */
function counts(inClass: string): string {
  // The condition passed in is empty or begins with AND. It names the class of the outer query,
  // which must therefore have a table called class.
  const posts = `FROM item_person JOIN item USING (item_id)
    WHERE item_person.person_id = person.person_id AND ${IS_HANDED_IN} ${inClass}`;
  // The class condition speaks of item, so it is turned to activity here. An activity is open if
  // it was published within seven days, is meant for everyone or for this student, and has no
  // handed-in answer of theirs, however old that answer is.
  const open = `FROM activity JOIN class_student AS member USING (class_id)
    WHERE member.person_id = person.person_id
      AND state = 'published' AND publish_date >= @weekAgo ${inClass.replaceAll("item.", "activity.")}
      AND (is_for_everyone = 1 OR prompt_id IN (
        SELECT prompt_id FROM activity_assignee WHERE person_id = person.person_id))
      AND NOT EXISTS (SELECT 1 FROM item JOIN item_person USING (item_id)
        WHERE in_response_to_prompt_id = prompt_id AND item_person.person_id = person.person_id AND ${IS_HANDED_IN})`;
  // Two answers to one activity are two posts but one activity done; posts that answer none have a
  // null prompt, which the distinct count passes over. An activity published ten days ago and
  // answered two days ago gives 0, 1, 1 and 0.
  return `(SELECT max(last_date) FROM presence WHERE presence.person_id = person.person_id) AS last_sign_in,
    (SELECT count(*) ${posts} AND item.create_date >= @dayAgo) AS posts_day,
    (SELECT count(*) ${posts} AND item.create_date >= @weekAgo) AS posts_week,
    (SELECT count(DISTINCT in_response_to_prompt_id) ${posts} AND item.create_date >= @weekAgo) AS activities_done,
    (SELECT count(*) ${open}) AS activities_open`;
}

/**
 * The person's id settles the order of equal names. Without it, two portions could repeat one
 * student and leave out another.
 */
const BY_STUDENT = `SELECT person.display_name, org_person_id, org.name AS school, ${counts("")}
  FROM org_student JOIN org USING (org_id) JOIN person USING (person_id)
  WHERE org_id = @orgId AND archive_date IS NULL ORDER BY folded(org_student.display_name), org_student.person_id LIMIT 200 OFFSET @start`;
// Each portion sorts all students: by a place that each class has got once.
const BY_CLASS = `WITH placed_class AS MATERIALIZED (
    SELECT class_id, class_name, org_id, counted(folded(class_name)) AS place FROM class
    WHERE org_id = @orgId AND archive_date IS NULL)
  SELECT person.display_name, org_person_id, org.name AS school, class_name,
    ${counts("AND item.class_id = class.class_id")}
  FROM placed_class AS class JOIN org USING (org_id) JOIN class_student AS attending USING (class_id)
  JOIN person ON person.person_id = attending.person_id
  WHERE NOT is_sample ORDER BY place, class_id, folded(person.display_name), person.person_id LIMIT 200 OFFSET @start`;

/** In portions, so that others are answered meanwhile. */
async function* linesOf(
  { db, now }: Service,
  { schools, hasClasses, clock }: Report,
): AsyncGenerator<string> {
  const days = new Days(clock);
  // The byte order mark tells spreadsheet programs that the text is UTF-8. It may stand only at
  // the very start, so it goes out with the heading.
  yield `\uFEFF${csvLine([
    ...["School", ...(hasClasses ? ["Class"] : []), "Student Name", "Student ID", "Last Sign In Date"],
    ...["Posts in Last 1 Day", "Posts in Last 7 Days", "Activities Completed", "Activities Not Completed"],
  ])}`;
  for (const orgId of schools) {
    for (let start = 0; ; start += 200) {
      // The query below holds up the whole process while it runs, so others get their turn before
      // each portion.
      await nextTurn();
      const rows = db.all<Row>(hasClasses ? BY_CLASS : BY_STUDENT, {
        orgId,
        start,
        dayAgo: now() - DAY,
        weekAgo: now() - 7 * DAY,
      });
      yield rows
        .map((row) =>
          csvLine([
            ...[row.school, ...(hasClasses ? [row.class_name ?? ""] : []), row.display_name],
            row.org_person_id ?? "",
            row.last_sign_in ? days.dateOf(row.last_sign_in) : "",
            ...[row.posts_day, row.posts_week, row.activities_done, row.activities_open].map(String),
          ]),
        )
        .join("");
      // A full portion may have more behind it: 400 students take three queries, of which the last
      // finds nobody.
      if (rows.length < 200) break;
    }
  }
}

/** What a mailed link stands for. */
interface Report {
  personId: string;
  schools: string[];
  /**
   * Chooses the query, the heading and the file name together, so that columns and headings agree.
   */
  hasClasses: boolean;
  clock: Days["clock"];
  /**
   * The link still works at this very moment and ends after it.
   */
  until: number;
}

/** Nobody waits for it: the mail brings links that work for a day, and for whoever asked alone. */
function mailReport(
  request: Request,
  schools: string[],
  reports: [name: string, hasClasses: boolean][],
): void {
  const { service, db, session } = request;
  const { personId } = session;
  const { email } = personRow(db, personId)!;
  // Checked before anything is sealed, as the link goes out by mail alone.
  if (!email) throw refused("Your account has no email address.");
  const { clock } = daysOf(request);
  const links = reports.map(([name, hasClasses]) => {
    const report: Report = { personId, schools, hasClasses, clock, until: service.now() + DAY };
    // The link itself carries the whole report request; no row is written for it.
    const sealed = service.secrets.seal(JSON.stringify(report));
    return { name, address: `${service.pageOrigin}/api/org/activity_report?report=${sealed}` };
  });
  service.outbox.send({
    to: email,
    subject: "Your Student Activity Report is ready",
    text: links.map(({ name, address }) => `${name}: ${address}`).join("\n"),
    link: links[0]!.address,
  });
}

export function openReport({ service, db, parameters, session }: Request): Response {
  // Text that can't be unsealed becomes "null", and so ends in the same answer as a link whose day
  // is over.
  const sealed = service.secrets.unseal(parameters.text("report"));
  const report = JSON.parse(sealed ?? "null") as Report | null;
  if (!report || report.until < service.now()) {
    throw gone("This link has ended. Please ask for a new report.");
  }
  // Losing the rights to one of the schools closes the whole report. This must come before the
  // stream, since a refusal can't be sent once lines have gone out.
  const { personId } = session;
  // Who has left meanwhile reads nothing more.
  allow(report.personId === personId && report.schools.every((id) => administersSchool(db, personId, id)));
  // The generator runs only as its lines are read. The PassThrough turns its strings into bytes,
  // which a response body needs.
  const lines = Readable.from(linesOf(service, report));
  return new Response(Readable.toWeb(lines.pipe(new PassThrough())) as ReadableStream, {
    headers: {
      "content-type": "text/csv; charset=utf-8",
      "content-disposition": `attachment; filename="Kivora_Activity_${report.hasClasses ? "by_Class" : "by_Student"}.csv"`,
    },
  });
}

export function mailSchoolReport(request: Request): void {
  mailReport(
    request,
    [administeredSchool(request)],
    [
      ["Report by Student", false],
      ["Report by Class", true],
    ],
  );
}

export function mailDistrictReport(request: Request): void {
  // The order by name is also the order of the schools in the file.
  const schools = request.db.all<{ org_id: string }>(
    "SELECT org_id FROM org WHERE district_id = @districtId ORDER BY name",
    { districtId: administeredDistrict(request) },
  );
  mailReport(
    request,
    schools.map(({ org_id }) => org_id),
    [["Report by Student", false]],
  );
}
