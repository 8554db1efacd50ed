import type { ReactNode } from "react";
import { useEventTracking, withScreenTracking } from "../../core/tracking/tracking_context";
import { Button } from "../../design/core/button";
import { IconButton } from "../../design/core/icon_button";
import { joinClasses } from "../../design/core/join_classes";
import { Close } from "../../design/icons/close";
import { Countdown } from "../../design/inputs/countdown";
import { appendToDOM } from "../../design/overlays/dom_overlay";
import { Modal } from "../../design/overlays/modal";
import styles from "./countdown_overlay.module.css";

interface CountdownOverlayProps {
  seconds: number;
  /** The count is over, or somebody skipped the rest. */
  onComplete: () => void;
  onCancel: () => void;
  /** Stands right before the number. "\n" written out breaks the line, here and in the next. */
  countdownMessage?: string;
  /** Stands for the last second, after 1. */
  countdownCompleteMessage?: string;
  graphic?: ReactNode;
  /** Darkens what lies behind; otherwise only the words have a dark ground. */
  showBackDrop?: boolean;
  contentLocation?: "top" | "center";
  /** Offers to skip the rest. */
  completeButtonTitle?: string;
  /** For the tracking events. */
  countdownType?: string;
}

const CountdownOverlay = withScreenTracking("CountdownOverlay")(function CountdownOverlay({
  seconds,
  onComplete,
  onCancel,
  countdownMessage = "",
  countdownCompleteMessage = "GO!",
  graphic,
  showBackDrop = false,
  contentLocation = "center",
  completeButtonTitle,
  countdownType,
}: CountdownOverlayProps) {
  const { trackEvent } = useEventTracking();
  const end = (event: string, action: "button" | "esc-key", callback: () => void) => () => {
    trackEvent(event, { action, countdownType });
    callback();
  };
  const cancelByKey = end("cancelCountdown", "esc-key", onCancel);
  return (
    <Modal
      hideBackdrop
      aria-label="Countdown"
      className={joinClasses(styles.overlay, showBackDrop && styles.dark, styles[contentLocation])}
      onClose={(reason) => reason !== "backdropClick" && cancelByKey()}
    >
      <IconButton
        testId=":cancel-countdown-button"
        aria-label="Exit"
        className={styles.cancel}
        onClick={end("cancelCountdown", "button", onCancel)}
      >
        <Close />
      </IconButton>
      <div className={styles.content}>
        {graphic}
        <p className={styles.words} aria-live="assertive">
          <Countdown seconds={seconds} onZero={onComplete}>
            {(remaining) =>
              (remaining > 0 ? `${countdownMessage}${remaining}` : countdownCompleteMessage).replaceAll(
                "\\n",
                "\n",
              )
            }
          </Countdown>
        </p>
        {completeButtonTitle && (
          <Button
            variant="contained"
            size="large"
            testId=":complete-countdown-button"
            onClick={end("skipCountdown", "button", onComplete)}
          >
            {completeButtonTitle}
          </Button>
        )}
      </div>
    </Modal>
  );
});

/** Counts down over the page. Resolves to false when somebody broke it off; the signal takes it away unasked. */
export function countDown(
  props: Omit<CountdownOverlayProps, "onComplete" | "onCancel">,
  signal?: AbortSignal,
): Promise<boolean> {
  return new Promise((resolve) => {
    const finish = (isComplete: boolean) => {
      remove();
      resolve(isComplete);
    };
    const remove = appendToDOM(
      <CountdownOverlay {...props} onComplete={() => finish(true)} onCancel={() => finish(false)} />,
    );
    signal?.addEventListener("abort", () => finish(false), { once: true });
  });
}
