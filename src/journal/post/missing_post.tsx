import { CircularProgress } from "../../design/core/circular_progress";
import styles from "./missing_post.module.css";

/** In the place of a post that is on its way, or didn't come. */
export function MissingPost({ hasFailed = false }: { hasFailed?: boolean }) {
  if (!hasFailed) {
    return (
      <div className={styles.waiting}>
        <CircularProgress size={56} />
      </div>
    );
  }
  return (
    <p className={styles.failure}>The item could not be loaded. Please close the window and try again.</p>
  );
}
