/*
 * Follows the making of a PDF in a dialog and ends with a link to it or an error. The controller
 * starts the work when the dialog mounts, and its observable task decides what is drawn: progress
 * while there is neither error nor result, then one of those two. Some errors also offer a second
 * run with only the most recent posts, which goes through the same task.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { ExitButton } from "../../console/elements/exit_button";
import { ModalHeader } from "../../console/elements/modal_header";
import { Alert } from "../../design/core/alert";
import { Button } from "../../design/core/button";
import { DialogContent } from "../../design/core/dialog";
import { LinearProgress } from "../../design/core/linear_progress";
import { wordsOf } from "../../core/tasks/followed_task";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { StringTrans } from "../../strings";
import styles from "./export_items.module.css";
import { ExportItemsModalController, type ExportParameters } from "./export_items_controller";

interface ExportItemsProps {
  taskParameters: ExportParameters;
  dialog: OpenDialog;
}

export default observer(function ExportItems({ taskParameters, dialog }: ExportItemsProps) {
  // The initializer runs once, so the controller and its parameters last as long as the dialog.
  // New taskParameters on a later render would not start another export.
  const [controller] = useState(() => new ExportItemsModalController(taskParameters));
  // The function that start returns becomes the cleanup, so closing the dialog also stops the
  // following of the task.
  useEffect(() => controller.start(), [controller]);
  const { bar, error, result } = controller.task;
  // True after a refusal with code 720, and again when a recent-only run that had got a task id
  // fails. It softens the alert to a warning and adds the buttons, but only beside an error.
  const canPrintRecent = controller.showExportMostRecentItemsButton;
  const close = () => dialog.dismiss();
  return (
    <>
      <ModalHeader title="Print PDF">
        <ExitButton onClick={close} />
      </ModalHeader>
      <DialogContent className={styles.content}>
        {!error && !result && (
          <>
            <output className={styles.message}>{bar.message}</output>
            <LinearProgress value={bar.progress} aria-label={bar.message} />
          </>
        )}
        {error && (
          <Alert severity={canPrintRecent ? "warning" : "error"}>
            <StringTrans localizationKey={wordsOf(error)} />
          </Alert>
        )}
        {error && canPrintRecent && (
          <div className={styles.buttons}>
            <Button onClick={close}>Cancel</Button>
            <Button variant="contained" onClick={controller.didClickExportRecentItems}>
              Print Recent 80 Items
            </Button>
          </div>
        )}
        {result && (
          <Button variant="contained" size="large" fullWidth href={result.s3_url ?? ""} target="_blank">
            View and Print PDF
          </Button>
        )}
      </DialogContent>
    </>
  );
});
