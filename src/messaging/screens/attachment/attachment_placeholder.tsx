import { CircularProgress } from "../../../design/core/circular_progress";
import styles from "./attachment_card.module.css";

/** While the viewer of posts is on its way. */
export function AttachmentPlaceholder() {
  return (
    <div className={`${styles.card} ${styles.waiting}`}>
      <CircularProgress />
    </div>
  );
}
