/*
 * Works out which skills a class's posts show, student by student, for the grid on the page and
 * for the export. Posts are read newest first, then counted in batches into one map of rows, and
 * the skills found there are looked up at the end. The order of the posts carries through: it
 * decides which score a row keeps and how its summaries are sorted.
 */
import { APPROVAL_STATUS } from "../../src/core/records/enums";
import { NO_SKILL_TAGGED, type SkillGridReply, type SkillProgress } from "../../src/core/records/progress";
import type { SkillRecord } from "../../src/core/records/skill";
import { presentGroups } from "../classes/students/groups";
import type { Database } from "../database/database";
import type { ApiRequest } from "../http/api";
import { SHOWS_SKILLS } from "../journal/scopes";
import { presentSkill, UNTAGGED, type SkillRow } from "../journal/skills";
import type { PersonSession } from "../rights";
import { presentStudents } from "../people/present_class";
import { list } from "../http/record_list";
import { nextTurn } from "../pauses";
import { managedClass } from "../people/requested_class";
import { rangeOf, type Range } from "./range";

/** More say little at a glance, and would be long on their way. */
const MOST_POSTS = 5000;
/**
 * Posts counted between two pauses, and also the number of ids that go into one lookup.
 */
const POSTS_AT_ONCE = 200;

/** How often, and how well, the posts of each student show each skill. */
export async function skillGrid(request: ApiRequest<PersonSession>): Promise<SkillGridReply> {
  const { service, db } = request;
  const row = managedClass(request);
  const { posts, isCut } = readPosts(db, rangeOf(request, row), MOST_POSTS);
  const data = await countSkills(db, posts);
  return {
    skills: list(skillsOf(db, data)),
    data,
    max_items_reached: isCut,
    students: list(presentStudents(service, row.class_id, true)),
    student_groups: list(presentGroups(service, row.class_id)),
  };
}

interface PostRow {
  item_id: string;
  create_date: number;
  /**
   * SQLite has no booleans: this is 0 or 1, and becomes true or undefined in the summaries.
   */
  is_for_teachers: number;
  /**
   * Of the activity that the post answers; null when it answers none.
   */
  name: string | null;
}

/** The newest first. */
export function readPosts(db: Database, range: Range, most: number): { posts: PostRow[]; isCut: boolean } {
  // Asks for one post more than wanted, just to learn whether there are more. The id settles the
  // order of posts from the same moment, so a cut falls in the same place each time.
  const found = db.all<PostRow>(
    `SELECT item_id, item.create_date, activity.name,
       item.is_private OR item.approval_status != ${APPROVAL_STATUS.APPROVED} AS is_for_teachers
     FROM item
     LEFT JOIN activity ON prompt_id = in_response_to_prompt_id
     WHERE item.class_id = @classId AND is_listed = 1 AND item.create_date >= @start AND item.create_date < @end
       AND ${SHOWS_SKILLS}
     ORDER BY item.create_date DESC, item_id DESC LIMIT @limit`,
    { ...range, limit: most + 1 },
  );
  // With a limit of 5000, finding 5001 means the list is cut: the oldest one found is dropped and
  // isCut is true.
  return { posts: found.slice(0, most), isCut: found.length > most };
}

/** A row for each student and skill. Posts without a skill count, too. Others are answered in between. */
export async function countSkills(db: Database, posts: PostRow[]): Promise<SkillProgress[]> {
  // Shared by the batches, so that a student's posts for one skill end up in one row even when
  // they lie in different batches.
  const rows: SkillRows = new Map();
  for (let start = 0; start < posts.length; start += POSTS_AT_ONCE) {
    addSkills(db, posts.slice(start, start + POSTS_AT_ONCE), rows);
    await nextTurn();
  }
  return [...rows.values()];
}

/**
 * Summaries are optional in the reply, but required here, so that posts can be added without a
 * check.
 */
type SkillRows = Map<string, SkillProgress & Required<Pick<SkillProgress, "item_summaries">>>;

function addSkills(db: Database, posts: PostRow[], rows: SkillRows): void {
  const ids = posts.map(({ item_id }) => item_id);
  // One query for the whole batch instead of one for each post. What comes back is called with a
  // post's id and gives the rows of that post.
  const related = <Row extends { item_id: string }>(columns: string, from: string) =>
    db.related<Row>("item_id", ids, `SELECT item_id, ${columns} FROM chosen JOIN ${from} USING (item_id)`);
  const studentsOf = related<{ item_id: string; person_id: string }>("person_id", "item_person");
  const skillsOfPost = related<{ item_id: string; skill_id: string; score: number }>(
    "skill_id, score",
    "item_skill",
  );
  const foldersOf = related<{ item_id: string; tag_id: string }>("tag_id", "item_tag");
  for (const { item_id, create_date, name, is_for_teachers } of posts) {
    const skills = skillsOfPost(item_id);
    for (const { skill_id, score } of skills.length ? skills : [{ skill_id: NO_SKILL_TAGGED, score: 0 }]) {
      // The same object goes into the rows of all the post's students, so changing it for one
      // would change it for the others.
      const post = {
        item_id,
        score,
        create_date,
        tag_ids: foldersOf(item_id).map(({ tag_id }) => tag_id),
        in_response_to_prompt_name: name ?? undefined,
        is_for_teachers: is_for_teachers ? true : undefined,
      };
      for (const { person_id: student_id } of studentsOf(item_id)) {
        const key = `${skill_id} ${student_id}`;
        const row = rows.get(key);
        // The row takes its score from the first post it meets, which is the newest; older ones
        // raise the count and leave the score alone. Posts scored 3 and then, further back, 1 give
        // a count of 2 and a score of 3.
        if (!row) rows.set(key, { skill_id, student_id, count: 1, score, item_summaries: [post] });
        else {
          row.count++;
          row.item_summaries.push(post);
        }
      }
    }
  }
}

/** Those in the rows, as lists of skills have them; what has none comes last. */
export function skillsOf(db: Database, data: SkillProgress[]): SkillRecord[] {
  const ids = new Set(data.map(({ skill_id }) => skill_id));
  // The ids travel as one JSON parameter, so their number doesn't change the query. Skills that
  // belong to no organization come first, because IS NOT NULL is 0 for them.
  const rows = db.all<SkillRow>(
    `SELECT * FROM skill WHERE skill_id IN (SELECT value FROM json_each(@ids))
     ORDER BY org_id IS NOT NULL, subject, counted(code), folded(name)`,
    { ids: JSON.stringify([...ids]) },
  );
  return [...rows.map((row) => presentSkill(row)), ...(ids.has(NO_SKILL_TAGGED) ? [UNTAGGED] : [])];
}
