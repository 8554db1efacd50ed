/*
 * Lists the comments of a discussion and, for those who may comment, puts the form for a new one
 * beneath. Text goes through newComment.send and a voice through discussion.addVoice, and after
 * either has succeeded the list scrolls to its end.
 */
import { observer } from "mobx-react-lite";
import { useRef } from "react";
import { useText } from "../../strings";
import { useEditor } from "../editor_context";
import type { Discussion } from "../host";
import { CommentCard } from "./comment_card";
import styles from "./comments.module.css";
import { NewCommentForm } from "./new_comment_form";

interface Props {
  discussion: Discussion;
  onRecording: (isRecording: boolean) => void;
}

export const CommentList = observer(function CommentList({ discussion, onRecording }: Props) {
  const t = useText();
  const { canComment, flags } = useEditor();
  const list = useRef<HTMLDivElement>(null);
  // Without it the form gets no addAudioComment, and so shows no button for recording.
  const canRecord = canComment && flags.isOn("enable-creative-tools-new-audio-comments");
  const { comments, newComment } = discussion;

  // scrollHeight is more than can be scrolled, and the browser stops at the bottom. If the panel
  // has closed while the comment was on its way, the ref is null and nothing happens.
  const showNewest = () => list.current?.scrollTo({ top: list.current.scrollHeight, behavior: "smooth" });
  return (
    <>
      <div ref={list} className={styles.list}>
        {comments.map((comment) => (
          <CommentCard key={comment.comment_id} comment={comment} discussion={discussion} />
        ))}
        {comments.length === 0 && <p className={styles.none}>{t("comments:noCommentsText")}</p>}
      </div>
      {canComment && (
        <footer className={styles.footer}>
          <NewCommentForm
            words={newComment}
            onSubmit={() => void newComment.send().then((hasArrived) => hasArrived && showNewest())}
            onRecording={onRecording}
            addAudioComment={
              canRecord
                ? async (voice) => {
                    // A rejection skips the scrolling and passes on to the form, which asks
                    // whether to send the voice again.
                    await discussion.addVoice(voice);
                    showNewest();
                  }
                : undefined
            }
          />
        </footer>
      )}
    </>
  );
});
