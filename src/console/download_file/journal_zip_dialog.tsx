import { observer } from "mobx-react-lite";
import { useEffect, useRef, useState } from "react";
import { saveFileFrom } from "../../core/utils/save_file";
import { Dialog } from "../../design/core/dialog";
import { tell } from "../../design/dialogs/ask";
import { ExitButton } from "../elements/exit_button";
import { DownloadFile } from "./download_file";
import styles from "./journal_zip_dialog.module.css";

interface JournalZipDialogProps {
  /** Of a class or of a student; the name is shown. */
  taskParams: { class_id?: string; student_id?: string; org_id: string; classOrStudentName: string };
  /** Take it away then. */
  onExit: () => void;
}

/** Packs a journal and hands over the file. There is no mail: who leaves, gives up. */
export const JournalZipDialog = observer(function JournalZipDialog({
  taskParams,
  onExit,
}: JournalZipDialogProps) {
  const { classOrStudentName: name, class_id } = taskParams;
  const exit = useRef(onExit);
  useEffect(() => void (exit.current = onExit));
  const [download] = useState(
    () =>
      new DownloadFile({
        downloadUrl: "/api/org/download_journal_zip",
        downloadUrlParams: taskParams,
        onFileReady: (address) => {
          // Safari would block a window that opens so long after the press.
          if (address) saveFileFrom(address);
          else void tell({ message: `There are no items to download yet for ${name}!` });
        },
        onExit: () => exit.current(),
      }),
  );
  useEffect(() => download.start(), [download]);

  if (!download.isShown) return null;
  const title = `Downloading ${class_id ? "class" : "student"} journal for ${name}`;
  return (
    <Dialog
      open
      maxWidth={false}
      aria-label={title}
      onClose={(reason) => reason === "escapeKeyDown" && onExit()}
    >
      <div className={styles.content}>
        <header className={styles.header}>
          <ExitButton onClick={onExit} />
          <h2 dir="auto">{title}</h2>
        </header>
        <progress className={styles.progress} max={100} value={download.progress} aria-label={title} />
      </div>
    </Dialog>
  );
});
