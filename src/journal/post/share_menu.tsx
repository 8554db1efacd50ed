import { ModalHeader } from "../../console/elements/modal_header";
import type { ItemRecord } from "../../core/records/item";
import { DialogContent } from "../../design/core/dialog";
import { TextField } from "../../design/core/text_field";
import styles from "./share_menu.module.css";

interface ShareMenuProps {
  item: Pick<ItemRecord, "item_id" | "share_token">;
  shareLink: string;
}

/** The link of a post, and what one writes into a page of one's own to show it there. */
export default function ShareMenu({ item: { item_id, share_token }, shareLink }: ShareMenuProps) {
  const path = `/#/item/${encodeURIComponent(item_id)}/share/${encodeURIComponent(share_token ?? "")}`;
  const embedLink = `${window.location.origin}${path}`.replaceAll("'", "%27");
  const embedCode = `<iframe height='400' width='400' src='${embedLink}'></iframe>`;
  return (
    <>
      <ModalHeader title="Share Item" />
      <DialogContent className={styles.links}>
        <CopyField label="Share link:" testId=":share-link" value={shareLink} />
        <CopyField label="Embed code:" testId=":embed-code" value={embedCode} />
      </DialogContent>
    </>
  );
}

/** One press takes the whole text, ready to be copied. */
function CopyField(props: { label: string; testId: string; value: string }) {
  return <TextField {...props} readOnly fullWidth onClick={({ currentTarget }) => currentTarget.select()} />;
}
