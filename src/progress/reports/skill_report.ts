/*
 * Turns the skill columns of the grid into the skill report of one student. The skills with posts
 * are picked and sorted first, that list can then be narrowed for families, and either list can be
 * written out as text. The report screen draws the first list itself and has the text written
 * twice, once for copying and once for the family.
 */
import type { SkillPost } from "../../core/records/progress";
import type { SkillRecord } from "../../core/records/skill";
import { t } from "../../strings";
import { formatDate } from "../../strings/dates";
import type { SkillColumn } from "../data/columns";
import { skillName } from "../skills/cards";
import { getItemAppLink } from "./links";

interface ReportedSkill {
  skill: SkillRecord;
  posts: readonly SkillPost[];
}

/** The skills that a student has shown, by name; those without a name come last. */
export function findShownSkills(studentId: string, columns: readonly SkillColumn[]): ReportedSkill[] {
  // Number(!name) is 1 for an empty name, so the first difference moves unnamed skills to the end.
  // Only when it is 0, with both named or both unnamed, does localeCompare decide.
  return columns
    .map(({ skill, cells }) => ({ skill, posts: cells.get(studentId)?.item_summaries ?? [] }))
    .filter(({ posts }) => posts.length)
    .toSorted(
      ({ skill: { display_name: one } }, { skill: { display_name: other } }) =>
        Number(!one) - Number(!other) || one.localeCompare(other),
    );
}

/** What families get to read. */
export function forFamilies(skills: readonly ReportedSkill[]): ReportedSkill[] {
  // The second filter is needed because a skill can lose all its posts here and would otherwise
  // remain as a bare heading. The lists passed in stay unchanged.
  return skills
    .map(({ skill, posts }) => ({ skill, posts: posts.filter((post) => !post.is_for_teachers) }))
    .filter(({ posts }) => posts.length);
}

/**
 * The brackets are part of the translated string, as in "(2 responses)", so callers add none.
 */
export const countOf = ({ posts }: ReportedSkill) =>
  t("progressDashboard:responseCount", { count: posts.length });

/** As text that can be pasted into a message; nothing where there is nothing to tell. */
export function writeSkillReport(
  studentName: string,
  skills: readonly ReportedSkill[],
  ratingScale: number,
): string {
  // Without this the title alone would come back, and the screen would offer it to families as a
  // message.
  if (!skills.length) return "";
  const lines = [
    t("progressDashboard:studentReportTitle", { studentName }),
    ...skills.flatMap((shown) => [
      "",
      `${skillName(shown.skill)} ${countOf(shown)}`,
      "",
      ...shown.posts.flatMap((post) => [...linesOf(post, ratingScale), ""]),
    ]),
  ];
  // The last line ends in a newline too. Blank lines come from the "" entries: one between two
  // posts, two between two skills.
  return lines.map((line) => `${line}\n`).join("");
}

/**
 * A post that answers an activity starts with its name and date, any other with the date alone.
 * The rating needs a score above 0, so an unrated post takes two lines and not three.
 */
function linesOf(post: SkillPost, ratingScale: number): string[] {
  const { item_id, score, create_date, in_response_to_prompt_name: activityName } = post;
  const date = create_date * 1000;
  return [
    activityName
      ? t("progressDashboard:activityNameAndDate", { activityName, publishDate: date })
      : formatDate(date, "LL"),
    ...(score > 0 ? [t("progressDashboard:skillRating", { score, ratingScale })] : []),
    `(${getItemAppLink(item_id)})`,
  ];
}
