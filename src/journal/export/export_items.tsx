import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { ExitButton } from "../../console/elements/exit_button";
import { ModalHeader } from "../../console/elements/modal_header";
import { Alert } from "../../design/core/alert";
import { Button } from "../../design/core/button";
import { DialogContent } from "../../design/core/dialog";
import { LinearProgress } from "../../design/core/linear_progress";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import styles from "./export_items.module.css";
import { ExportItemsModalController, type ExportParameters } from "./export_items_controller";

interface ExportItemsProps {
  taskParameters: ExportParameters;
  dialog: OpenDialog;
}

export default observer(function ExportItems({ taskParameters, dialog }: ExportItemsProps) {
  const [controller] = useState(() => new ExportItemsModalController(taskParameters));
  useEffect(() => controller.start(), [controller]);
  const { status, message, progress, errorMessage, pdfUrl } = controller;
  const canPrintRecent = controller.showExportMostRecentItemsButton;
  const close = () => dialog.dismiss();
  return (
    <>
      <ModalHeader title="Print PDF">
        <ExitButton onClick={close} />
      </ModalHeader>
      <DialogContent className={styles.content}>
        {status === "waiting" && (
          <>
            <output className={styles.message}>{message}</output>
            <LinearProgress value={progress} aria-label={message} />
          </>
        )}
        {status === "error" && <Alert severity={canPrintRecent ? "warning" : "error"}>{errorMessage}</Alert>}
        {status === "error" && canPrintRecent && (
          <div className={styles.buttons}>
            <Button onClick={close}>Cancel</Button>
            <Button variant="contained" color="primary" onClick={controller.didClickExportRecentItems}>
              Print Recent 80 Items
            </Button>
          </div>
        )}
        {status === "succeed" && (
          <Button
            variant="contained"
            color="primary"
            size="large"
            fullWidth
            href={pdfUrl ?? ""}
            target="_blank"
          >
            View and Print PDF
          </Button>
        )}
      </DialogContent>
    </>
  );
});
