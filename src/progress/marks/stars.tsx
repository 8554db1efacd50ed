import { Star } from "../../design/icons/star";
import { t } from "../../strings";
import styles from "./stars.module.css";

interface StarRatingProps {
  score: number;
  ratingScale: number;
  starColor?: string;
  size?: number;
}

/** As many stars as the score has. */
export function StarRating({ score, ratingScale, starColor, size = 20 }: StarRatingProps) {
  return (
    <span
      // eslint-disable-next-line jsx-a11y/prefer-tag-over-role -- drawn here, in the colours of the class
      role="img"
      aria-label={t("progressDashboard:skillRating", { score, ratingScale })}
      className={styles.rating}
    >
      {Array.from({ length: score }, (_, index) => (
        <Star key={index} size={size} color={starColor} />
      ))}
    </span>
  );
}

interface SkillStarAvatarProps {
  score: number;
  /** The first colour is no score's. */
  skillsColorSchemeColors: readonly string[];
  showScore?: boolean;
}

/** Grades how well a skill is shown, in the colours of the class. */
export function SkillStarAvatar(props: SkillStarAvatarProps) {
  const { score, skillsColorSchemeColors: colors, showScore } = props;
  const isRated = score > 0;
  const ratingScale = colors.length - 1;
  return (
    <span
      // eslint-disable-next-line jsx-a11y/prefer-tag-over-role -- drawn here, in the colours of the class
      role="img"
      aria-label={
        isRated ? t("progressDashboard:skillRating", { score, ratingScale }) : t("progressDashboard:unrated")
      }
      className={styles.avatar}
      style={{ background: isRated ? colors[score] : "var(--textSecondary)" }}
    >
      {showScore && isRated && score}
      <Star size={showScore && isRated ? "0.8rem" : 14} />
    </span>
  );
}
