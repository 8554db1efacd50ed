import { findText } from "../../strings";
import { CircularProgress } from "./circular_progress";
import styles from "./full_screen_spinner.module.css";

interface FullScreenSpinnerProps {
  /** What the app waits for: for whoever reads the code. */
  debugMessage?: string;
}

export function FullScreenSpinner({ debugMessage }: FullScreenSpinnerProps) {
  return (
    <div className={styles.page}>
      {/* The texts may still be on their way. */}
      <CircularProgress debugMessage={debugMessage} aria-label={findText("common:loadingEllipses")} />
    </div>
  );
}
