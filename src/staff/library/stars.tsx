import styles from "./library.module.css";

/** Of all stars, by the rating that they show. */
export const RATING_COLORS = ["", "#cf1022", "#f4717e", "#ffd71d", "#82de37", "#1ca212"];

const MOST = 5;

const starsOf = (rating: number) => "★".repeat(rating) + "☆".repeat(MOST - rating);

export function Stars({ rating }: { rating: number }) {
  return (
    // eslint-disable-next-line jsx-a11y/prefer-tag-over-role -- stars are read out one by one otherwise
    <span role="img" aria-label={`${rating} out of ${MOST}`} className={styles.stars}>
      {starsOf(rating)}
    </span>
  );
}
