/*
 * Shows one message in a modal alert with a single button that takes the focus. It keeps no state,
 * so a press only calls the handler, and the owner has to unmount the dialog there.
 */
import type { ReactNode } from "react";
import { useText } from "../../strings";
import { Button } from "../core/button";
import { Dialog, DialogTitle } from "../core/dialog";
import styles from "./fixed_dialogs.module.css";

export interface AlertMessageDialogProps {
  /**
   * Without a title the message also names the dialog: `aria-labelledby` then points at the same
   * paragraph as `aria-describedby`.
   */
  messageObj: { title?: ReactNode; message: ReactNode };
  handleCloseAlertDialog: () => void;
  closeBtnTestId?: string;
}

/** Open for as long as it is mounted. */
export function AlertMessageDialog({
  messageObj: { title, message },
  handleCloseAlertDialog,
  closeBtnTestId,
}: AlertMessageDialogProps) {
  const t = useText();
  return (
    <Dialog
      open
      maxWidth={false}
      paperClassName={styles.message}
      role="alertdialog"
      aria-describedby="alert-message"
      {...(!title && { "aria-labelledby": "alert-message" })}
    >
      {title && <DialogTitle className={styles.title}>{title}</DialogTitle>}
      <p id="alert-message">{message}</p>
      <Button
        variant="contained"
        color="primary"
        testId={closeBtnTestId}
        onClick={handleCloseAlertDialog}
        autoFocus
      >
        {t("alertMessageDialog:okay")}
      </Button>
    </Dialog>
  );
}
