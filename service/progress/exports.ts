/*
 * Turns a class's progress into CSV downloads, one listing activities by student and one listing
 * skills by student. A request is checked and its table settled at once; the slow part runs as a
 * task whose result holds the download address. Inside the task a generator yields rows of cells,
 * write joins them into text, and offerFile takes that text as a stream. Generators run on demand,
 * so the database is read while the file is being written, with pauses that let other requests
 * through.
 */
import { Readable } from "node:stream";
import { APPROVAL_STATUS } from "../../src/core/records/enums";
import type { TaskInfo } from "../../src/core/records/tasks";
import { startTask } from "../core/tasks";
import { daysOf } from "../days";
import { grouped } from "../database/grouped";
import { csvLine } from "../files/csv";
import type { ApiRequest } from "../http/api";
import { offerFile } from "../files/unused_files";
import { nextTurn } from "../pauses";
import type { PersonSession } from "../rights";
import { presentStudents } from "../people/present_class";
import type { ClassRow } from "../people/rows";
import { managedClass } from "../people/requested_class";
import type { Service } from "../service";
import { gradeActivities, readActivities } from "./activity_grid";
import { rangeOf, type Range } from "./range";
import { countSkills, readPosts, skillsOf } from "./skill_grid";

/**
 * Activities read between two pauses. Each can bring a line for every student, so a larger number
 * holds other requests up for longer.
 */
const PAGE_LENGTH = 40;

/**
 * Keyed by unknown so that a missing status can be looked up too: it finds nothing, and the caller
 * falls back to a word for unanswered work.
 */
const STATUS_WORDS = new Map<unknown, string>([
  [APPROVAL_STATUS.DRAFT, "Draft"],
  [APPROVAL_STATUS.TO_BE_REVIEWED, "Waiting for Approval"],
  [APPROVAL_STATUS.APPROVED, "Completed"],
]);

interface Table {
  service: Service;
  range: Range;
  /** Days are those of whoever asks. */
  dayOf(time: number): string;
  /** By their ids, in the order of the class list. */
  students: Map<string, string>;
}

/**
 * Headings come first, then the rows, as plain cells: quoting is left to csvLine.
 */
type Lines = (table: Table) => AsyncGenerator<string[]>;

/** For spreadsheets: made while the page waits, or sent by mail when it doesn't. */
const exportTable =
  (kind: string, linesOf: Lines) =>
  (request: ApiRequest<PersonSession>): TaskInfo => {
    const { service, session } = request;
    const row = managedClass(request);
    const days = daysOf(request);
    // Settled before the task starts, so whatever throws up to here ends the request itself rather
    // than a task that is already running.
    const table: Table = {
      service,
      range: rangeOf(request, row),
      dayOf: (time) => days.dateOf(time),
      students: studentsOf(service, row),
    };
    return startTask(service, {
      personId: session.personId,
      param: { class_id: row.class_id },
      work: async () => {
        const address = await offerFile(request, "csv", Readable.from(write(linesOf(table))));
        const { start, end } = table.range;
        // The end is the first second after the range, so end - 1 lies on its last day. A range
        // within one day gives the same date twice, and the set keeps one: "2026-03-05", not
        // "2026-03-05 to 2026-03-05".
        const firstAndLast = new Set([table.dayOf(start), table.dayOf(end - 1)]);
        const name = `${row.class_name} ${kind} ${[...firstAndLast].join(" to ")}`;
        // Class names are free text: unencoded, an "&" or "#" in one would cut the file name
        // short.
        return { download_url: `${address}?save_as=${encodeURIComponent(name)}` };
      },
    });
  };

async function* write(lines: AsyncGenerator<string[]>): AsyncGenerator<string> {
  // The first character tells spreadsheets that names may hold any letter.
  yield "\uFEFF";
  for await (const cells of lines) yield csvLine(cells);
}

function studentsOf(service: Service, { class_id }: ClassRow): Map<string, string> {
  const students = presentStudents(service, class_id, false).filter((one) => !one.is_sample_student);
  return new Map(students.map(({ person_id, display_name }) => [person_id, display_name]));
}

/** A line for each student and activity, page by page, so that others are answered meanwhile. */
export const exportActivities = exportTable(
  "activities",
  async function* ({ service, range, dayOf, students }) {
    yield ["Student", "Activity", "Date", "Status", "Stars"];
    let key: string | undefined;
    do {
      await nextTurn();
      const page = readActivities(service, range, PAGE_LENGTH, key);
      const { prompts, data } = gradeActivities(service, page.rows, range.classId);
      const activities = new Map(prompts.objects.map((activity) => [activity.prompt_id, activity]));
      for (const { prompt_id, student_id, approval_status, score } of data) {
        // The "!" relies on gradeActivities making its cells from the same page of activities that
        // it returns as prompts.
        const { name, state, publish_date = 0 } = activities.get(prompt_id)!;
        // Nobody can begin before they see it.
        const noAnswer = state === "scheduled" ? "Scheduled" : "Not Started";
        const status = STATUS_WORDS.get(approval_status) ?? noAnswer;
        // A score of 0 leaves the cell blank, just like a missing one.
        yield [students.get(student_id) ?? "", name, dayOf(publish_date), status, score ? String(score) : ""];
      }
      key = page.nextKey;
    } while (key);
  },
);

/** A line for each student and skill. */
export const exportSkills = exportTable(
  "skills",
  async function* ({ service: { db }, range, dayOf, students }) {
    yield ["Student", "Skill", "Code", "Posts", "Stars", "First Post", "Latest Post"];
    // Reaches up to a million posts, where the grid on the page stops at MOST_POSTS.
    const rows = await countSkills(db, readPosts(db, range, 1e6).posts);
    // The rows come in the order in which posts brought them up. Grouping lets the file follow the
    // order of skillsOf instead.
    const rowsOf = grouped(rows, ({ skill_id }) => skill_id);
    for (const { id, name, code = "" } of skillsOf(db, rows)) {
      await nextTurn();
      for (const { student_id, count, score, item_summaries = [] } of rowsOf.get(id) ?? []) {
        const student = students.get(student_id);
        // Posts can belong to students who aren't in the table, such as sample students, and those
        // get no line.
        if (student === undefined) continue;
        // Summaries run from newest to oldest, as readPosts sorts them, and a row is created with
        // its first post, so both ends exist. With a single post they are the same one.
        const [latest, first] = [item_summaries[0]!, item_summaries.at(-1)!];
        const days = [dayOf(first.create_date), dayOf(latest.create_date)];
        yield [student, name, code, String(count), score ? String(score) : "", ...days];
      }
    }
  },
);
