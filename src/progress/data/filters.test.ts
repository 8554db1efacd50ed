/*
 * Pins down how filters combine, on a class of three students and a sample one. The tables set
 * filters beside the names expected, in the order of the input. Activities and skills are filtered
 * with the students that filterStudents leaves for the same filters, as ClassProgress does it.
 */
import { expect, test } from "vitest";
import { NO_SKILL_TAGGED, type GridActivity, type SkillPost } from "../../core/records/progress";
import type { StudentGroup, StudentRecord } from "../../core/records/class_info";
import type { SkillRecord } from "../../core/records/skill";
import type { ProgressFilters } from "./address";
import { filterActivities, filterSkills, filterStudents } from "./filters";

const student = (person_id: string, is_sample_student = false) =>
  ({ person_id, display_name: person_id, is_sample_student }) as StudentRecord;
const class1 = [student("ada"), student("ben"), student("cleo"), student("sample", true)];
const groups = [{ person_group_id: "duo", person_ids: { objects: ["ben", "cleo"] } }] as StudentGroup[];

const namesFor = (filters: ProgressFilters) =>
  filterStudents(class1, groups, filters).map(({ person_id }) => person_id);

// The sample student stays hidden even when a filter names it. An id that nobody has narrows to
// nobody, not to everybody.
test.each<[ProgressFilters, string[]]>([
  [{}, ["ada", "ben", "cleo"]],
  [{ groups: ["duo"] }, ["ben", "cleo"]],
  [{ groups: ["duo"], students: ["ada", "sample"] }, ["ada", "ben", "cleo"]],
  [{ students: ["gone"] }, []],
])("%j shows the students %j", (filters, names) => expect(namesFor(filters)).toEqual(names));

const activity = (name: string, more: Partial<GridActivity> = {}) => ({
  activity: {
    prompt_id: name,
    name,
    state: "published" as const,
    assignee_ids: { objects: ["ada", "ben"] },
    ...more,
  },
  cells: new Map(),
});
const counting = { id: "s1", subject: "Maths", category: "Numbers" };
/**
 * All but the first have no skills and so match NO_SKILL_TAGGED. The last has no assignees and
 * shows only while no filter is set.
 */
const activities = [
  activity("Tide table", { skills: { objects: [counting] }, tags: { objects: [{ tag_id: "sea" }] } }),
  activity("Moon", { state: "archived" }),
  activity("For Cleo", { assignee_ids: { objects: ["cleo"] } }),
  activity("For nobody", { assignee_ids: { objects: [] } }),
];

// In the row with a folder, the query finds Moon but not Tide table, which alone lies in the
// folder, so nothing meets both.
test.each<[ProgressFilters, string[]]>([
  [{}, ["Tide table", "Moon", "For Cleo", "For nobody"]],
  [{ promptStates: ["published"] }, ["Tide table", "For Cleo"]],
  // Activities and titles widen each other, and so do skills and subjects.
  [{ prompts: ["Moon"], promptQueries: ["TIDE"] }, ["Tide table", "Moon"]],
  [{ skills: [NO_SKILL_TAGGED], subjects: ["maths"] }, ["Tide table", "Moon", "For Cleo"]],
  [{ subjects: [""] }, ["Moon", "For Cleo"]],
  // All else narrows.
  [{ promptQueries: ["o"], folders: ["sea"] }, []],
  [{ students: ["cleo"] }, ["For Cleo"]],
])("%j shows the activities %j", (filters, names) => {
  const shown = filterActivities(activities, filterStudents(class1, groups, filters), filters);
  expect(shown.map(({ activity: { name } }) => name)).toEqual(names);
});

test("a folder keeps the posts that lie in it, and the skills that these show", () => {
  const post = (item_id: string, score: number, ...tag_ids: string[]) =>
    ({ item_id, score, tag_ids, create_date: 0 }) satisfies SkillPost;
  // An entry for the cells map. Its score is that of the first post, so at least one post must be
  // given.
  const cell = (skill_id: string, student_id: string, ...posts: SkillPost[]) =>
    [
      student_id,
      { skill_id, student_id, count: posts.length, score: posts[0]!.score, item_summaries: posts },
    ] as const;
  const columns = [
    {
      skill: { id: "s1" } as SkillRecord,
      cells: new Map([cell("s1", "ada", post("1", 4), post("2", 3, "sea")), cell("s1", "ben", post("3", 2))]),
    },
    { skill: { id: "s2" } as SkillRecord, cells: new Map([cell("s2", "ada", post("4", 1))]) },
  ];
  const filters = { folders: ["sea"] };
  const shown = filterSkills(columns, filterStudents(class1, groups, filters), filters);
  // The only post of s2 lies in no folder, so its column goes.
  expect(shown.map(({ skill }) => skill.id)).toEqual(["s1"]);
  // Of Ada's two posts the second is left, and the score falls from 4 to 3 with it.
  expect(shown[0]!.cells.get("ada")).toMatchObject({ count: 1, score: 3 });
  // Ben's post is outside the folder, but his cell stays, with zeros, because Ada keeps the
  // column.
  expect(shown[0]!.cells.get("ben")).toMatchObject({ count: 0, score: 0 });
});
