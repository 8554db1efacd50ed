import { ExitButton } from "../../console/elements/exit_button";
import { ModalHeader } from "../../console/elements/modal_header";
import { DialogContent } from "../../design/core/dialog";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { CopyLine, SocialLinks } from "./link_lines";
import styles from "./sharing.module.css";

interface LinkDialogProps {
  dialog: OpenDialog;
  url: string;
  /** "Collection" or "Author Profile". */
  kind: string;
}

export default function LinkDialog({ dialog, url, kind }: LinkDialogProps) {
  return (
    <>
      <ModalHeader title={`Share ${kind}`}>
        <ExitButton onClick={() => dialog.close()} />
      </ModalHeader>
      <DialogContent className={styles.lines}>
        <SocialLinks link={url} />
        <CopyLine name={kind} text={url} />
      </DialogContent>
    </>
  );
}
