import { findText } from "../../strings";
import { CircularProgress } from "./circular_progress";
import styles from "./full_screen_spinner.module.css";

export function FullScreenSpinner() {
  return (
    <div className={styles.page}>
      {/* The texts may still be on their way. */}
      <CircularProgress aria-label={findText("common:loadingEllipses")} />
    </div>
  );
}
