/*
 * Shows the progress of one export and lets people leave it to be mailed. The component keeps a
 * single `DownloadFile` for as long as it is mounted, starts it in an effect, and redraws as its
 * observable state changes. Closing the window only hides the dialog; the component must stay
 * mounted until `onExit`, since unmounting gives up whatever is still awaited.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { Button } from "../../design/core/button";
import { Dialog, DialogActions, DialogContent, DialogTitle } from "../../design/core/dialog";
import { useWorkInDialog } from "../../design/dialogs/dialog_around";
import { useText } from "../../strings";
import { DownloadFile, type DownloadFileOptions } from "./download_file";
import styles from "./download_file_modal.module.css";

/** Starts an export when it appears. Take it away when `onExit` is called. */
export const DownloadFileModal = observer(function DownloadFileModal({
  title,
  ...options
}: DownloadFileOptions & { title: string }) {
  const t = useText();
  const [download] = useState(() => new DownloadFile(options));
  // Without a dependency list this runs after each render, so the callbacks called at the end are
  // the latest ones and not those of the first render. It stands before the effect that starts the
  // download.
  useEffect(() => {
    download.options = options;
  });
  useEffect(() => {
    const stop = download.start();
    window.addEventListener("pagehide", download.leave);
    return () => {
      window.removeEventListener("pagehide", download.leave);
      // Asks for a mail only if the dialog is still shown and a task exists, so nothing more is
      // asked for after `closeWindow` or a finished export.
      download.leave();
      stop();
    };
  }, [download]);
  useWorkInDialog(download.needsPage);

  if (!download.isShown) return null;
  return (
    <Dialog
      open
      maxWidth="xs"
      fullWidth
      onClose={(reason) => reason !== "backdropClick" && void download.closeWindow()}
    >
      <DialogTitle>{title}</DialogTitle>
      <DialogContent>
        <progress className={styles.progress} max={100} value={download.progress} aria-label={title} />
        <p className={styles.question}>{t("downloadFile:waitTitle")}</p>
        <p>{t("downloadFile:waitMessage")}</p>
      </DialogContent>
      <DialogActions>
        <Button
          variant="contained"
          disabled={!download.canClose}
          instrument="exitedToEmailWhenDownloadReady"
          onClick={() => void download.closeWindow()}
        >
          {t("downloadFile:closeWindow")}
        </Button>
      </DialogActions>
    </Dialog>
  );
});
