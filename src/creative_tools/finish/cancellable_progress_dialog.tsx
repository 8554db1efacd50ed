import { useEffect, useState } from "react";
import { Button } from "../../design/core/button";
import { Dialog } from "../../design/core/dialog";
import { LinearProgress } from "../../design/core/linear_progress";
import { WebEvents, type WebEventPayloads } from "../../design/events/web_events";
import { CircularProgress } from "../../design/core/circular_progress";
import { Delay } from "../../design/kit/delay";
import { useText } from "../../strings";
import styles from "./cancellable_progress_dialog.module.css";

interface CancellableProgressDialogProps {
  title: string;
  /** From 0 to 1. */
  initialProgress?: number;
  /** Tells of the progress while the dialog is open. Without it, nobody knows how long it takes. */
  updateEventName?: "progressAlert:update";
  isCancelVisible?: boolean;
  /** Who only waits for a moment isn't asked. */
  showCancelAfterMs?: number;
  onCancel?: () => void;
}

/** Stands over the page while something has to end first. */
export function CancellableProgressDialog({
  title,
  initialProgress = 0,
  updateEventName,
  isCancelVisible = false,
  showCancelAfterMs = 0,
  onCancel,
}: CancellableProgressDialogProps) {
  const t = useText();
  const [progress, setProgress] = useState(initialProgress);
  useEffect(() => {
    if (!updateEventName) return undefined;
    const update = (change: WebEventPayloads["progressAlert:update"]) =>
      setProgress(Math.min(Math.max(change.progress, 0), 1));
    WebEvents.addListener(updateEventName, update);
    return () => WebEvents.removeListener(updateEventName, update);
  }, [updateEventName]);

  const isKnown = updateEventName !== undefined && progress < 1;
  const cancel = (
    <Button variant="outlined" testId=":progress-dialog-cancel-btn" onClick={onCancel}>
      {t("cancellableProgressDialog:cancel")}
    </Button>
  );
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
      {isCancelVisible &&
        (showCancelAfterMs > 0 ? <Delay delay={showCancelAfterMs}>{cancel}</Delay> : cancel)}
    </Dialog>
  );
}
