/*
 * Shows what is left in a draft to somebody who can't write any more, with buttons to copy its
 * text and, after a confirmation, to delete it. The section renders nothing for an empty draft, so
 * it needs no state of its own to go away once the draft has been cleared.
 */
import { observer } from "mobx-react-lite";
import { Button } from "../../../design/core/button";
import { copyText } from "../../../design/dialogs/copy_text";
import { t } from "../../../strings";
import { askToDiscard } from "../../drafts/ask_to_discard";
import type { Draft } from "../../drafts/draft";
import { AttachmentBar, useAttachedItem } from "../attachment/attachment_bar";
import styles from "./composer_area.module.css";

/** Where somebody can't write any more: what they had begun there, as they may want to say it elsewhere. */
export const KeptWords = observer(function KeptWords({ draft }: { draft: Draft }) {
  // Has to come before the early return, since hooks must run in the same order at each render.
  const item = useAttachedItem(draft);
  if (draft.isEmpty) return null;
  const discard = async () => {
    if (await askToDiscard()) draft.clear();
  };
  return (
    <section className={styles.kept} data-testid=":msg-kept-words">
      <b>{t("messaging:keptWords")}</b>
      {draft.itemId && <AttachmentBar draft={draft} item={item} />}
      <p dir="auto">{draft.text}</p>
      <div>
        {draft.text && (
          <Button size="small" variant="outlined" onClick={() => void copyText(draft.text)}>
            {t("messaging:copyMessageText")}
          </Button>
        )}{" "}
        <Button size="small" color="error" onClick={() => void discard()}>
          {t("common:delete")}
        </Button>
      </div>
    </section>
  );
});
