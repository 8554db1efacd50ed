/*
 * Shows fixed advice with a button that loads the page anew, and a feedback button if error
 * reporting is on. The picture hides itself when it can't be loaded.
 */
import { isErrorReportingOn, showFeedbackDialog } from "../core/tracking/error_reporting";
import { Button } from "../design/core/button";
import { drawing } from "../design/pictures/picture_address";
import styles from "./crash_page.module.css";

/** Written here and not in the string tables, which may be what failed. */
const ADVICE = "If you are stuck on this screen, please force quit the app or refresh your browser.";

/**
 * AppErrorBoundary draws this in place of its children, so the providers and stores' gate inside
 * it are gone and nothing here may rely on them. An error thrown here goes up to the next
 * boundary, not to the one that drew the page.
 */
export function CrashPage() {
  return (
    <main className={styles.page}>
      <p className={styles.warning} role="alert">
        {ADVICE}
      </p>
      <img
        className={styles.picture}
        src={drawing("strong_warning")}
        alt=""
        // Without a connection there may be none.
        onError={({ currentTarget }) => (currentTarget.hidden = true)}
        onLoad={({ currentTarget }) => (currentTarget.hidden = false)}
      />
      <p>{ADVICE}</p>
      <Button variant="contained" onClick={() => window.location.reload()}>
        Try Again
      </Button>
      {isErrorReportingOn() && (
        <Button
          variant="contained"
          color="default"
          instrument="clickReportFeedback"
          testId=":report-feedback-btn"
          onClick={showFeedbackDialog}
        >
          Report Feedback
        </Button>
      )}
    </main>
  );
}
