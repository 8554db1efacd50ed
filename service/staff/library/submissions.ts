/*
 * Lists library submissions for staff, a page at a time: those that wait, were approved or were
 * rejected. The two exported functions choose the status, submissionPage builds one WHERE clause
 * from the request's filters and uses it for the rows and for the total, and presentSubmission
 * adds to an activity what editors need to see. Activities and rows are matched by their place, so
 * presentActivities has to keep the order and number of the rows.
 */
import type { Activity } from "../../../src/core/records/activity";
import { ActivityLibrarySubmissionStatus } from "../../../src/core/records/enums";
import type { Submission, SubmissionPage } from "../../../src/core/records/library_approval";
import type { ActivityRow } from "../../access/activities";
import { presentActivities } from "../../activities/presenters";
import { IS_TEST } from "../../activities/submissions";
import type { Values } from "../../database/database";
import { list } from "../../http/record_list";
import type { StaffRequest } from "../rights";

const { APPROVED, WAITING_FOR_APPROVAL, REJECTED } = ActivityLibrarySubmissionStatus;
const MOST_ROWS = 100;

/**
 * An activity with the columns that the joins add. These are null where no submission, author or
 * reviewer was found, and is_test is a number since SQLite has no booleans.
 */
interface SubmissionRow extends ActivityRow {
  author_name: string | null;
  author_email: string | null;
  submission_date: number | null;
  review_date: number | null;
  reviewer_id: string | null;
  reviewer_email: string | null;
  rating: number | null;
  rejection_codes: string | null;
  custom_reason: string | null;
  is_test: number;
}

/**
 * Left joins keep an activity whose submission or author row is missing; inner joins would drop it
 * from the list and the total. Since person is joined twice, its columns need the alias author or
 * reviewer.
 */
const FROM = `FROM activity LEFT JOIN activity_submission AS submission USING (prompt_id)
  LEFT JOIN person AS author ON author.person_id = author_id
  LEFT JOIN person AS reviewer ON reviewer.person_id = reviewer_id`;

/** By the name of the filter. */
const FILTERS: Record<string, string> = {
  grade_level: "EXISTS (SELECT 1 FROM json_each(grade_levels) WHERE value = @grade_level)",
  subject: "EXISTS (SELECT 1 FROM json_each(subjects) WHERE value = @subject)",
  rating: "rating = CAST(@rating AS INTEGER)",
  reviewer_person_id: "reviewer_id = @reviewer_person_id",
  query: "@query IN (activity.prompt_id, author_id) OR lower(author.email) = lower(@query)",
};

/** What awaits a decision, or was approved. */
export function submissionQueue(request: StaffRequest): SubmissionPage {
  // Only the presence of library_audience counts here; its value isn't read.
  const isApproved = request.parameters.has("library_audience");
  return submissionPage(request, isApproved ? APPROVED : WAITING_FOR_APPROVAL);
}

export function rejectedSubmissions(request: StaffRequest): SubmissionPage {
  return submissionPage(request, REJECTED);
}

/** The activities of a lesson are decided with it. */
function submissionPage({ service, db, parameters, session }: StaffRequest, status: string): SubmissionPage {
  const conditions = ["submission_status = @status", "class_id IS NULL", "container_id IS NULL"];
  const values: Values = { status };
  // The key of a filter is the request's parameter and also the name of the bound value, so a new
  // entry must use its own key after the @. Only the fixed conditions become SQL, while the typed
  // text is bound. For example, " math " as subject binds "math", and a blank one counts as not
  // given.
  for (const [name, condition] of Object.entries(FILTERS)) {
    const wanted = parameters.optionalText(name)?.trim();
    if (!wanted) continue;
    conditions.push(condition);
    values[name] = wanted;
  }
  if (!parameters.flag("include_test_prompts")) conditions.push(`NOT ${IS_TEST}`);
  // Each condition needs its parentheses because the one for query holds an OR: without them, a
  // matching address would let in rows of any status.
  const where = `WHERE ${conditions.map((one) => `(${one})`).join(" AND ")}`;
  // Who has waited longest comes first; of the others, what was decided last.
  const order = status === WAITING_FOR_APPROVAL ? "submission_date" : "review_date DESC";
  // The further sort keys settle equal dates, so that a row doesn't move between pages. A limit of
  // 25 with a start of 25 gives the rows 26 to 50.
  const rows = db.all<SubmissionRow>(
    `SELECT activity.*, submission_date, review_date, reviewer_id, rating, rejection_codes, custom_reason,
       author.display_name AS author_name, author.email AS author_email, reviewer.email AS reviewer_email, ${IS_TEST} AS is_test
     ${FROM} ${where} ORDER BY ${order}, activity.create_date, activity.prompt_id LIMIT @limit OFFSET @start`,
    {
      ...values,
      limit: parameters.amount("limit", 25, MOST_ROWS),
      start: parameters.amount("start", 0),
    },
  );
  const viewer = { relation: "reader", personId: session.personId } as const;
  const activities = presentActivities(service, rows, () => viewer, true);
  // Counts all that match, not just this page, and so takes the values without limit and start.
  return {
    total_prompts_count: db.count(`SELECT count(*) ${FROM} ${where}`, values),
    prompts: list(activities.map((activity, place) => presentSubmission(activity, rows[place]!))),
  };
}

/**
 * The name and address are spread after the presented author so that they win; an activity without
 * an author stays without one. Nulls mostly become undefined, which JSON leaves out. A rating of 0
 * survives, as ?? replaces only null and undefined, whereas an empty custom reason is dropped.
 */
function presentSubmission(activity: Activity, row: SubmissionRow): Submission {
  const { reviewer_id, reviewer_email, author_name, author_email } = row;
  // Editors know who it is, by whatever name the libraries show them.
  const person = { display_name: author_name ?? "", email: author_email ?? undefined };
  // The column must hold a JSON object; of it, only the keywords are taken.
  const { search_keywords } = JSON.parse(row.editorial) as { search_keywords?: string };
  return {
    ...activity,
    version: row.version,
    author: activity.author && { ...activity.author, ...person },
    teacher_notes: row.teacher_notes,
    search_keywords,
    // From before these dates were kept.
    submission_date: row.submission_date ?? row.create_date,
    submission_review_date: row.review_date ?? undefined,
    submission_review_rating: row.rating ?? undefined,
    submission_reviewer: reviewer_id
      ? { person_id: reviewer_id, email: reviewer_email ?? undefined }
      : undefined,
    submission_rejection_codes: list(JSON.parse(row.rejection_codes ?? "[]") as string[]),
    submission_rejection_custom_reason: row.custom_reason || undefined,
    is_test_prompt: Boolean(row.is_test),
  };
}
