/*
 * Renders the two hover cards of the skills grid: the posts behind one cell and the spread of
 * scores in one column. Both work from their props alone and hold no state. The student report
 * takes the naming of skills from here too, so a skill has the same name in both places.
 */
import { NO_SKILL_TAGGED, type SkillPost } from "../../core/records/progress";
import type { StudentRecord } from "../../core/records/class_info";
import type { SkillRecord } from "../../core/records/skill";
import { t } from "../../strings";
import { formatDate } from "../../strings/dates";
import type { SkillColumn } from "../data/columns";
import { SkillStarAvatar, StarRating } from "../marks/stars";
import styles from "./cards.module.css";

/**
 * Further posts are only counted: of 8 posts the card lists 5 and mentions the other 3.
 */
const MOST_POSTS = 5;

/**
 * Posts without a skill come under a special id. The id decides and not the display name, which
 * may be empty there.
 */
export const skillName = ({ id, display_name }: SkillRecord) =>
  id === NO_SKILL_TAGGED ? t("progressDashboard:noSkill") : display_name;

interface PostsCardProps {
  /** The newest first. */
  posts: readonly SkillPost[];
  student: StudentRecord;
  skill: SkillRecord;
  colors: readonly string[];
}

/** The latest posts of a student that show a skill. */
export function PostsCard({ posts, student, skill, colors }: PostsCardProps) {
  // slice takes from the front, so these are the latest posts only as long as the caller keeps the
  // newest first.
  return (
    <div className={styles.card}>
      <strong dir="auto">{`${student.display_name} - ${skillName(skill)}`}</strong>
      {posts.slice(0, MOST_POSTS).map(({ item_id, score, create_date, in_response_to_prompt_name: name }) => (
        <div key={item_id} className={styles.line}>
          <SkillStarAvatar score={score} skillsColorSchemeColors={colors} showScore />
          <span>
            {name && <div dir="auto">{name}</div>}
            {formatDate(create_date * 1000, "LL")}
          </span>
        </div>
      ))}
      {posts.length > MOST_POSTS && t("progressDashboard:moreCount", { count: posts.length - MOST_POSTS })}
    </div>
  );
}

/** How many students have each score. */
export function ScoresCard({ column, colors }: { column: SkillColumn; colors: readonly string[] }) {
  // Students without a cell are not counted here, while those with a score of 0 are, as unrated.
  const scores = [...column.cells.values()].map(({ score }) => score);
  const different = [...new Set(scores)].toSorted((one, other) => one - other);
  return (
    <div className={styles.card}>
      <strong dir="auto">{skillName(column.skill)}</strong>
      {different.map((score) => (
        <div key={score} className={styles.line}>
          {scores.filter((one) => one === score).length}
          {score ? (
            <StarRating score={score} ratingScale={colors.length - 1} starColor={colors[score]} />
          ) : (
            t("progressDashboard:unrated")
          )}
        </div>
      ))}
    </div>
  );
}
