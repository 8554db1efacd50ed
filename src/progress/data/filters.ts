/*
 * Narrows the class list and the loaded columns in memory, leaving its input unchanged so that
 * other filters can be applied to it later. filterStudents has to run first: the other two filters
 * take its result and drop columns that concern none of those students. Groups reach the columns
 * only through that list. A filter that is missing or empty narrows nothing.
 */
import { NO_SKILL_TAGGED, type GridActivity, type SkillProgress } from "../../core/records/progress";
import type { StudentGroup, StudentRecord } from "../../core/records/class_info";
import type { SkillRecord } from "../../core/records/skill";
import { holdsText } from "../../core/shared/search_text";
import { FILTER_KEYS, type FilterKey, type ProgressFilters } from "./address";
import type { ActivityColumn, SkillColumn } from "./columns";

// What the grids show of what has been loaded. Skills, subjects and categories widen each other, and so do activities
// and titles, students and groups; everything else narrows.

const isSet = (filters: ProgressFilters, ...keys: FilterKey[]) => keys.some((key) => filters[key]?.length);

/** Those of the filters and the members of their groups, without the sample student. */
export function filterStudents(
  students: readonly StudentRecord[],
  groups: readonly StudentGroup[],
  filters: ProgressFilters,
): StudentRecord[] {
  const members = groups
    .filter(({ person_group_id }) => filters.groups?.includes(person_group_id))
    .flatMap(({ person_ids }) => person_ids.objects);
  const wanted = new Set([...(filters.students ?? []), ...members]);
  // Taken from the filters and not from the size of the set: a chosen group that isn't in the list
  // yields no members, and then nobody is shown instead of the whole class.
  const isNarrowed = isSet(filters, "students", "groups");
  return students.filter(
    ({ person_id, is_sample_student }) => !is_sample_student && (!isNarrowed || wanted.has(person_id)),
  );
}

function matchesSkill(
  { id, subject = "", category = "" }: Pick<SkillRecord, "id" | "subject" | "category">,
  filters: ProgressFilters,
): boolean {
  if (!isSet(filters, "skills", "subjects", "categories")) return true;
  // Only the record's side is put in lower case, so subjects and categories in the filters must be
  // in lower case already: "maths" finds "Maths".
  return Boolean(
    filters.skills?.includes(id) ||
    filters.subjects?.includes(subject.toLowerCase()) ||
    filters.categories?.includes(category.toLowerCase()),
  );
}

const UNTAGGED = { id: NO_SKILL_TAGGED };

function matchesActivity(activity: GridActivity, filters: ProgressFilters): boolean {
  const { prompt_id, name, state, skills, tags } = activity;
  const { folders, promptStates, prompts, promptQueries } = filters;
  // An activity without skills is matched as if it had this one. With an empty list, some() below
  // would be false and hide it even when no skill is asked for.
  const ownSkills = skills?.objects.length ? skills.objects : [UNTAGGED];
  return (
    ownSkills.some((skill) => matchesSkill(skill, filters)) &&
    (!folders?.length || Boolean(tags?.objects.some(({ tag_id }) => folders.includes(tag_id)))) &&
    (!promptStates?.length || promptStates.includes(state)) &&
    (!isSet(filters, "prompts", "promptQueries") ||
      Boolean(prompts?.includes(prompt_id)) ||
      Boolean(promptQueries?.some((query) => holdsText(name, query))))
  );
}

export function filterActivities(
  columns: readonly ActivityColumn[],
  students: readonly StudentRecord[],
  filters: ProgressFilters,
): readonly ActivityColumn[] {
  // With nothing set the list itself comes back, including activities without assignees. Any
  // filter, even one on titles, drops those, as they concern no student on show.
  if (!isSet(filters, ...FILTER_KEYS)) return columns;
  const shown = new Set(students.map(({ person_id }) => person_id));
  return columns.filter(
    ({ activity }) =>
      matchesActivity(activity, filters) && activity.assignee_ids?.objects.some((id) => shown.has(id)),
  );
}

/** A skill keeps its column while somebody on show has a post with it, in one of the folders. */
export function filterSkills(
  columns: readonly SkillColumn[],
  students: readonly StudentRecord[],
  filters: ProgressFilters,
): SkillColumn[] {
  const shown = new Set(students.map(({ person_id }) => person_id));
  return columns
    .filter(({ skill }) => matchesSkill(skill, filters))
    .map(({ skill, cells }) => {
      const rows = [...cells.values()].filter(({ student_id }) => shown.has(student_id));
      // A row with no post in the folders is kept with a count of 0, so a student's cell can be
      // empty in a column that others hold up.
      const narrowed = filters.folders?.length
        ? rows.map((row) => withinFolders(row, filters.folders!))
        : rows;
      // Without folders one row is enough to keep the column in the next step; with folders some
      // row must still have posts.
      return { skill, cells: new Map(narrowed.map((row) => [row.student_id, row])) };
    })
    .filter(({ cells }) =>
      [...cells.values()].some((row) => !filters.folders?.length || row.item_summaries?.length),
    );
}

function withinFolders(row: SkillProgress, folders: readonly string[]): SkillProgress {
  // Without summaries there is no telling where the posts lie, so the row keeps its numbers.
  if (!row.item_summaries) return row;
  const posts = row.item_summaries.filter(({ tag_ids }) => tag_ids.some((id) => folders.includes(id)));
  // The score is that of the first post left, not the highest or an average: scores 4 and 3 with
  // only the second in a folder give 3. The row is copied because the loaded one is needed whole
  // for the next choice of folders.
  return { ...row, count: posts.length, score: posts[0]?.score ?? 0, item_summaries: posts };
}
