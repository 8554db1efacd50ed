/*
 * Shows a waiting dialog, with a bar while the share done is known and below 1, and a spinner
 * otherwise. Progress is polled through the function handed in, not pushed by the caller. Without
 * onCancel there is no button to leave by.
 */
import { useEffect, useState } from "react";
import { Button } from "../../design/core/button";
import { Dialog } from "../../design/core/dialog";
import { LinearProgress } from "../../design/core/linear_progress";
import { CircularProgress } from "../../design/core/circular_progress";
import { Delay } from "../../design/kit/delay";
import { useText } from "../../strings";
import styles from "./cancellable_progress_dialog.module.css";

interface CancellableProgressDialogProps {
  title: string;
  /** From 0 to 1. Without it, nobody knows how long it takes. */
  readProgress?: () => number;
  /** Who only waits for a moment isn't asked. */
  showCancelAfterMs?: number;
  onCancel?: () => void;
}

const READ_EVERY_MS = 1000;

/** Stands over the page while something has to end first. */
export function CancellableProgressDialog({
  title,
  readProgress,
  showCancelAfterMs = 0,
  onCancel,
}: CancellableProgressDialogProps) {
  const t = useText();
  // Starting at 1 when there is no reader makes the spinner show at once.
  const [progress, setProgress] = useState(() => readProgress?.() ?? 1);
  useEffect(() => {
    if (!readProgress) return undefined;
    // The timer restarts whenever readProgress is another function. Callers should keep the same
    // one between renders, or frequent renders could put off each reading.
    const timer = setInterval(() => setProgress(readProgress()), READ_EVERY_MS);
    return () => clearInterval(timer);
  }, [readProgress]);

  // At exactly 1 the bar gives way to the spinner; 0.426 shows as 43 percent.
  const isKnown = progress < 1;
  return (
    <Dialog open aria-label={title} paperClassName={styles.paper}>
      {!isKnown && <CircularProgress size={36} />}
      <strong className={styles.title}>{title}</strong>
      {isKnown && (
        <>
          <LinearProgress value={100 * progress} aria-label={title} className={styles.bar} />
          <span>
            {t("cancellableProgressDialog:percentComplete", { percent: Math.round(100 * progress) })}
          </span>
        </>
      )}
      {onCancel && (
        <Delay delay={showCancelAfterMs}>
          <Button variant="outlined" testId=":progress-dialog-cancel-btn" onClick={onCancel}>
            {t("cancellableProgressDialog:cancel")}
          </Button>
        </Delay>
      )}
    </Dialog>
  );
}
