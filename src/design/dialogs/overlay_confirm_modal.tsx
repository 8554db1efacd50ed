import type { ReactNode } from "react";
import { Button } from "../core/button";
import { Dialog, DialogTitle } from "../core/dialog";
import { joinClasses } from "../core/palette";
import styles from "./fixed_dialogs.module.css";

export interface OverlayConfirmModalProps {
  title?: ReactNode;
  details?: ReactNode;
  onOkPressed?: () => void;
  onCancelPressed?: () => void;
  okText?: string;
  /** Brings the second button. */
  cancelText?: string;
  /** A picture's address. */
  icon?: string;
}

/** Open for as long as it is mounted. */
export function OverlayConfirmModal({
  title,
  details,
  onOkPressed,
  onCancelPressed,
  okText,
  cancelText,
  icon,
}: OverlayConfirmModalProps) {
  return (
    <Dialog
      open
      maxWidth={false}
      paperClassName={joinClasses(styles.confirm, cancelText && styles.choice)}
      // News may be waved away. A question waits for its answer: "yes" is more than that.
      onClose={cancelText ? undefined : () => onOkPressed?.()}
      aria-describedby="overlay-confirm-details"
    >
      {icon && <img src={icon} alt="" className={styles.icon} />}
      {title && <DialogTitle className={styles.title}>{title}</DialogTitle>}
      <div id="overlay-confirm-details">{details}</div>
      <div className={styles.actions}>
        {cancelText && (
          <Button variant="outlined" onClick={() => onCancelPressed?.()}>
            {cancelText}
          </Button>
        )}
        <Button variant="contained" color="primary" onClick={() => onOkPressed?.()} autoFocus>
          {okText || "Ok"}
        </Button>
      </div>
    </Dialog>
  );
}
