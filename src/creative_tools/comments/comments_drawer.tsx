import { observer } from "mobx-react-lite";
import { useState } from "react";
import { findUnsentWords, keepUnsentWords } from "../../core/storage/unsent_words";
import { ScreenreaderHeader } from "../../design/text/screenreader_header";
import { Modal } from "../../design/overlays/modal";
import { useText } from "../../strings";
import { useEditor } from "../editor_context";
import { CommentList } from "./comment_list";
import styles from "./comments.module.css";

/** What people say about the post, beside the page. What one has begun to write outlives the panel, and the tab. */
export const CommentsDrawer = observer(function CommentsDrawer() {
  const t = useText();
  const { comments, commentsShown, toggleShowComments, account, host } = useEditor();
  const personId = account.personId ?? "";
  const place = `editorComment:${host.editedItem?.item_id}`;
  const [draft, setDraft] = useState(() => findUnsentWords(personId, place) ?? "");
  const [isRecording, setRecording] = useState(false);
  if (!comments || !commentsShown) return null;
  const write = (text: string) => {
    setDraft(text);
    keepUnsentWords(text, personId, place);
  };
  return (
    <Modal
      hideBackdrop
      aria-label={t("comments:comments")}
      onClose={() => !isRecording && toggleShowComments()}
    >
      <div className={styles.panel}>
        <ScreenreaderHeader text={t("comments:comments")} />
        <CommentList comments={comments} draft={draft} onChangeDraft={write} onRecording={setRecording} />
      </div>
    </Modal>
  );
});
