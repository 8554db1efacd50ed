import { observer } from "mobx-react-lite";
import { useState } from "react";
import { ScreenreaderHeader } from "../../design/text/screenreader_header";
import { Modal } from "../../design/overlays/modal";
import { useText } from "../../strings";
import { useEditor } from "../editor_context";
import { CommentList } from "./comment_list";
import styles from "./comments.module.css";

/** What people say about the post, beside the page. What one has begun to write stays when the panel closes. */
export const CommentsDrawer = observer(function CommentsDrawer() {
  const t = useText();
  const { comments, commentsShown, toggleShowComments } = useEditor();
  const [draft, setDraft] = useState("");
  const [isRecording, setRecording] = useState(false);
  if (!comments || !commentsShown) return null;
  return (
    <Modal
      hideBackdrop
      aria-label={t("comments:comments")}
      onClose={() => !isRecording && toggleShowComments()}
    >
      <div className={styles.panel}>
        <ScreenreaderHeader text={t("comments:comments")} />
        <CommentList comments={comments} draft={draft} onChangeDraft={setDraft} onRecording={setRecording} />
      </div>
    </Modal>
  );
});
