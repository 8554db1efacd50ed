/*
 * Draws the title row that the printout dialogs share; its button calls `dialog.dismiss()`, as
 * they do themselves when no reply arrives.
 */
import { CloseButton } from "../../design/core/close_button";
import { DialogTitle } from "../../design/core/dialog";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import styles from "./printouts.module.css";

export function PrintoutHeader({ title, dialog }: { title: string; dialog: OpenDialog }) {
  return (
    <div className={styles.header}>
      <DialogTitle>{title}</DialogTitle>
      <CloseButton aria-label="Close" onClick={() => dialog.dismiss()} />
    </div>
  );
}
