/*
 * Shows the post attached to a draft, with ways to edit it, take it off or load it again.
 * useAttachedItem loads the post through itemStore and records in the draft which edit of it was
 * last seen; AttachmentBar draws what the hook returned. Both reach the same store entry by the
 * draft's itemId, so the bar can show the error of a load that the hook began.
 */
import { observer } from "mobx-react-lite";
import { useEffect } from "react";
import { TryAgain } from "../../../console/elements/try_again";
import { IconButton } from "../../../design/core/icon_button";
import { ask } from "../../../design/dialogs/ask";
import { Close } from "../../../design/icons/close";
import { t } from "../../../strings";
import { itemStore } from "../../attachments/item_store";
import type { Draft } from "../../drafts/draft";
import type { Item } from "../../graphql/records";
import styles from "./attachment_bar.module.css";
import { AttachmentThumbnail } from "./attachment_thumbnail";
import { loadOrTell } from "./load_post";
import { editPost } from "./post_editor";

/** The post that goes with the message, once it is there; null when it is gone. For an `observer`. */
export function useAttachedItem(draft: Draft): Item | null | undefined {
  const { itemId, itemEditCount } = draft;
  const attached = itemId ? itemStore.of(itemId).item : undefined;
  const item = attached?.value;
  // It may have been changed in the editor meanwhile.
  useEffect(() => {
    // Aborted on unmount and when another post is attached, so that a failure which comes after
    // that raises no alert.
    const stay = new AbortController();
    if (attached) void loadOrTell(attached, stay.signal);
    return () => stay.abort();
  }, [attached]);
  // -1 means not loaded yet, 0 a loaded post without a count. A draft at -1 that meets count 0
  // notes 0 and isn't marked as updated, as this is the first sight of the post. If the count
  // later becomes 1, the draft's 0 is no longer -1, and itemUpdated turns true.
  const editCount = item?.editCount ?? (item ? 0 : -1);
  useEffect(() => {
    // Also ends the cycle: after the write both counts are equal, and the next run of the effect
    // stops here.
    if (editCount <= itemEditCount) return;
    draft.write({ itemEditCount: editCount, itemUpdated: draft.itemUpdated || itemEditCount !== -1 });
  }, [draft, editCount, itemEditCount]);
  return itemId ? item : undefined;
}

interface AttachmentBarProps {
  draft: Draft;
  item: Item | null | undefined;
  /** The post may belong to the message that is being changed: it is only taken off. */
  isEditing?: boolean;
}

export const AttachmentBar = observer(function AttachmentBar({ draft, item, isEditing }: AttachmentBarProps) {
  const { itemId } = draft;
  const attached = itemId ? itemStore.of(itemId).item : undefined;
  const remove = async () => {
    const agrees = await ask({
      title: { i18nKey: "common:deleteItemAttachmentAlertTitle" },
      message: { i18nKey: "common:deleteItemAttachmentAlertMessage" },
      ok: { i18nKey: "common:delete" },
      tone: "DANGER",
      testId: ":confirm-delete-item-attachment",
      isTracked: true,
    });
    if (!agrees || !itemId) return;
    // The draft lets go of the post before the deletion starts, so it doesn't refer to a post that
    // is going away. Back at -1, the count makes the next attachment start as newly seen. `itemId`
    // still holds the old id for the line below.
    draft.write({ itemId: undefined, itemEditCount: -1 });
    if (!isEditing) await itemStore.of(itemId).delete();
  };
  return (
    <div className={styles.bar} data-testid=":message-attachment-bar">
      {t("messaging:itemAttached")}
      <span className={styles.post}>
        {attached?.error && !item ? (
          <TryAgain onClick={() => loadOrTell(attached)} />
        ) : (
          <AttachmentThumbnail
            item={item}
            width={50}
            aria-label={t("messaging:editAttachment")}
            instrument="clickEditAttachment"
            onClick={() => editPost(draft)}
          />
        )}
        <IconButton
          size="small"
          className={styles.remove}
          aria-label={t("messaging:deleteAttachment")}
          testId=":deleteAttachmentIcon"
          onClick={() => void remove()}
        >
          <Close size={14} />
        </IconButton>
      </span>
    </div>
  );
});
