/*
 * Builds the grid of a class: activities on one side, students on the other, and in each cell the
 * status and score of the student's answer. activityGrid checks the class, reads one page of
 * activities and hands it to gradeActivities, which fetches answers, scores, skills, folders and
 * pictures for the whole page before it goes through the activities. Cells come out as one flat
 * list, tied to activity and student by their IDs. grade picks the answer that a cell shows and
 * works out its score.
 */
import type { StateInClass } from "../../src/core/records/activity_states";
import { APPROVAL_STATUS, ActivityResponseStatus } from "../../src/core/records/enums";
import type {
  ActivityGridReply,
  ActivityPicture,
  ActivityResponse,
  GridActivity,
} from "../../src/core/records/progress";
import { isInState, type ActivityRow } from "../access/activities";
import type { ItemRow } from "../access/posts";
import { answersTo, answerStatus, type AnswerRow } from "../activities/answers";
import { presentGroups } from "../classes/students/groups";
import type { Database } from "../database/database";
import { grouped } from "../database/grouped";
import { pageByKey } from "../database/page_by_key";
import { fileUrl } from "../files/stored_files";
import type { ApiRequest } from "../http/api";
import type { PersonSession } from "../rights";
import { presentStudents } from "../people/present_class";
import { list } from "../http/record_list";
import { managedClass } from "../people/requested_class";
import type { Service } from "../service";
import { rangeOf, type Range } from "./range";

const PAGE_LENGTH = 40;

/** Drafts are nobody's task yet. */
const IS_IN_RANGE = `class_id = @classId AND publish_date >= @start AND publish_date < @end
  AND ${isInState(({ isTask }) => isTask)}`;

/** A page of what a class was given in a range of days, the newest first, and how far each student is with it. */
export function activityGrid(request: ApiRequest<PersonSession>): ActivityGridReply {
  const { service, parameters } = request;
  // The class comes from here and not from the raw parameters; the range and all that is read
  // later rest on this row.
  const row = managedClass(request);
  const limit = parameters.amount("limit", PAGE_LENGTH, 100);
  const { rows, nextKey } = readActivities(
    service,
    rangeOf(request, row),
    limit,
    parameters.optionalText("start_key"),
  );
  return {
    ...gradeActivities(service, rows, row.class_id),
    students: list(presentStudents(service, row.class_id, true)),
    student_groups: list(presentGroups(service, row.class_id)),
    last_key: nextKey,
  };
}

/** A page of them, the newest first. */
export function readActivities(
  service: Service,
  range: Range,
  limit: number,
  startKey?: string,
): { rows: ActivityRow[]; nextKey?: string } {
  // The start of the range belongs to it and the end doesn't, so ranges that adjoin share no
  // activity. prompt_id settles the order of activities with the same publish_date, which a page
  // that starts from a key needs.
  return pageByKey(service.db, {
    select: `SELECT * FROM activity WHERE ${IS_IN_RANGE}`,
    values: { ...range },
    order: ["publish_date", "prompt_id"],
    limit,
    startKey,
  });
}

/** With a row for each student who has the task or has done it, also for those who haven't begun. */
export function gradeActivities(
  service: Service,
  activities: ActivityRow[],
  classId: string,
): { prompts: { objects: GridActivity[] }; data: ActivityResponse[] } {
  const { db } = service;
  const ids = activities.map(({ prompt_id }) => prompt_id);
  // Sample students are left out. The order by name carries over to the cells and to assignee_ids,
  // since both are made by filtering this list.
  const everyone = db.column(
    `SELECT person_id FROM class_student JOIN person USING (person_id)
       WHERE class_id = @classId AND is_sample = 0
       ORDER BY folded(display_name)`,
    { classId },
  );
  // This gives a function that returns the rows of one prompt_id. The "chosen" within the SQL text
  // is a table there, not this constant.
  const chosen = db.related<{ prompt_id: string; person_id: string }>(
    "prompt_id",
    ids,
    "SELECT prompt_id, person_id FROM chosen JOIN activity_assignee USING (prompt_id)",
  );
  // Grouped twice: here by activity, and in the loop by student, so that each cell finds its
  // answers without another query.
  const answers = grouped(answersTo(db, ids), ({ prompt_id }) => prompt_id);
  const scores = scoresOfAnswers(db, JSON.stringify(ids));
  const skills = db.related<{ prompt_id: string; id: string; subject: string; category: string }>(
    "prompt_id",
    ids,
    `SELECT prompt_id, skill_id AS id, subject, category FROM chosen JOIN activity_skill USING (prompt_id)
     JOIN skill USING (skill_id)`,
  );
  const folders = db.related<{ prompt_id: string; tag_id: string }>(
    "prompt_id",
    ids,
    "SELECT prompt_id, tag_id FROM chosen JOIN activity_tag USING (prompt_id)",
  );
  const pictureOf = picturesOf(service, activities);
  const data: ActivityResponse[] = [];
  const prompts = activities.map((activity): GridActivity => {
    const { prompt_id, name, publish_date } = activity;
    // Assignees who have left the class, or are samples, drop out, because the names only serve to
    // filter everyone.
    const named = new Set(chosen(prompt_id).map(({ person_id }) => person_id));
    const given = grouped(answers.get(prompt_id) ?? [], ({ person_id }) => person_id);
    // An answer counts also of those who aren't asked for one any more.
    const assigned = everyone.filter((id) => activity.is_for_everyone || named.has(id) || given.has(id));
    // Someone without an answer still gets a cell: grade receives an empty list.
    for (const studentId of assigned) {
      data.push({ prompt_id, student_id: studentId, ...grade(given.get(studentId) ?? [], scores) });
    }
    // The example is the preferred picture, and the template stands in where there is none.
    return {
      prompt_id,
      name,
      state: activity.state as StateInClass,
      publish_date,
      preview_item: pictureOf(activity.example_item_id ?? activity.template_item_id),
      skills: list(skills(prompt_id).map(({ id, subject, category }) => ({ id, subject, category }))),
      tags: list(folders(prompt_id).map(({ tag_id }) => ({ tag_id }))),
      assignee_ids: list(assigned),
    };
  });
  return { prompts: list(prompts), data };
}

/**
 * Translates the status of a student's answers as a whole into the kind that a single answer
 * carries, so that grade can search for an answer by it.
 */
const STATUSES = {
  [ActivityResponseStatus.AWAITING_APPROVAL]: APPROVAL_STATUS.TO_BE_REVIEWED,
  [ActivityResponseStatus.APPROVED]: APPROVAL_STATUS.APPROVED,
  [ActivityResponseStatus.DRAFT]: APPROVAL_STATUS.DRAFT,
  [ActivityResponseStatus.NO_RESPONSE]: APPROVAL_STATUS.NOT_STARTED,
};

/**
 * By item_id. Answers without a skill have no entry.
 */
type Scores = Map<string, { item_id: string; skill_id: string; score: number }[]>;

/** Of several answers, the newest of those that the status tells of. */
function grade(answers: AnswerRow[], scores: Scores): Omit<ActivityResponse, "prompt_id" | "student_id"> {
  const approval_status = STATUSES[answerStatus(answers)];
  // The first match is taken, so the answers must arrive with the newest first.
  const answer = answers.find((one) => one.approval_status === approval_status);
  const skills = (answer && scores.get(answer.item_id)) ?? [];
  // A score of 0 counts as not rated: it is still listed among the skills but stays out of the
  // average. Scores of 4, 0 and 3 give 7 / 2 = 3.5, rounded to 4. If all are 0, the divisor 1
  // avoids a division by zero and the score is 0. Without skills there is no score at all.
  const rated = skills.map(({ score }) => score).filter(Boolean);
  const sum = rated.reduce((total, score) => total + score, 0);
  return {
    approval_status,
    item_id: answer?.item_id,
    is_for_teachers: answer?.is_private ? true : undefined,
    skills: skills.map(({ skill_id, score }) => ({ skill_id, score })),
    score: skills.length ? Math.round(sum / (rated.length || 1)) : undefined,
  };
}

function scoresOfAnswers(db: Database, ids: string): Scores {
  // The IDs travel as one JSON array, which json_each unfolds into rows, so their number doesn't
  // alter the SQL. An answer's scores stay in the order of score_date after grouping.
  const rows = db.all<{ item_id: string; skill_id: string; score: number }>(
    `SELECT item_id, skill_id, score FROM json_each(@ids) JOIN item ON in_response_to_prompt_id = value
     JOIN item_skill USING (item_id) ORDER BY score_date`,
    { ids },
  );
  return grouped(rows, ({ item_id }) => item_id);
}

function picturesOf(
  service: Service,
  activities: ActivityRow[],
): (itemId: string | null) => ActivityPicture | undefined {
  // Activities without an example or template put nulls in this array; they match no item.
  const rows = service.db.all<Pick<ItemRow, "item_id" | "primary_item_type" | "text" | "image">>(
    `SELECT item_id, primary_item_type, text, image FROM item
     WHERE item_id IN (SELECT value FROM json_each(@ids))`,
    { ids: JSON.stringify(activities.flatMap((row) => [row.example_item_id, row.template_item_id])) },
  );
  const pictures = new Map(
    rows.map(({ item_id, primary_item_type, text, image }) => [
      item_id,
      {
        primary_item_type,
        text: text ?? undefined,
        versioned_asset_base_url: image ? fileUrl(service, image) : undefined,
      },
    ]),
  );
  return (itemId) => pictures.get(itemId ?? "");
}
