/*
 * Shows the comments in a modal while the editor wants them shown and the host has a discussion.
 * The form reports through the list when a voice is being recorded, and until that stops the modal
 * ignores requests to close, which would take the recorder away with it.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { ScreenreaderHeader } from "../../design/text/screenreader_header";
import { Modal } from "../../design/overlays/modal";
import { useText } from "../../strings";
import { useEditor } from "../editor_context";
import { CommentList } from "./comment_list";
import styles from "./comments.module.css";

/** What people say about the post, beside the page. */
export const CommentsDrawer = observer(function CommentsDrawer() {
  const t = useText();
  const { commentsShown, toggleShowComments, host } = useEditor();
  const [isRecording, setRecording] = useState(false);
  // Must come after the hooks, which React needs in the same order on each render.
  if (!host.discussion || !commentsShown) return null;
  return (
    <Modal
      hideBackdrop
      aria-label={t("comments:comments")}
      onClose={() => !isRecording && toggleShowComments()}
    >
      <div className={styles.panel}>
        <ScreenreaderHeader text={t("comments:comments")} />
        <CommentList discussion={host.discussion} onRecording={setRecording} />
      </div>
    </Modal>
  );
});
