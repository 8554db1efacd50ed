/*
 * Shares one ready address, first through the social networks and then as a line to copy. `kind`
 * words both the title and the copy line: "Collection" gives "Share Collection" and "Get
 * Collection Link".
 */
import { ModalHeader } from "../../console/elements/modal_header";
import { DialogContent } from "../../design/core/dialog";
import { CopyLine, SocialLinks } from "./link_lines";
import styles from "./sharing.module.css";

interface LinkDialogProps {
  url: string;
  /** "Collection" or "Author Profile". */
  kind: string;
}

export default function LinkDialog({ url, kind }: LinkDialogProps) {
  return (
    <>
      <ModalHeader title={`Share ${kind}`} />
      <DialogContent className={styles.lines}>
        <SocialLinks link={url} />
        <CopyLine name={kind} text={url} />
      </DialogContent>
    </>
  );
}
