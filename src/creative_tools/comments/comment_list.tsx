import { observer } from "mobx-react-lite";
import { useRef } from "react";
import type { ItemComment } from "../../core/records/item";
import { useText } from "../../strings";
import { useEditor } from "../editor_context";
import { addAudioComment, addComment, type CommentActionResult } from "./comment_actions";
import { CommentCard } from "./comment_card";
import styles from "./comments.module.css";
import { NewCommentForm } from "./new_comment_form";

interface Props {
  comments: readonly ItemComment[];
  draft: string;
  onChangeDraft: (text: string) => void;
  onRecording: (isRecording: boolean) => void;
}

export const CommentList = observer(function CommentList({
  comments,
  draft,
  onChangeDraft,
  onRecording,
}: Props) {
  const t = useText();
  const editor = useEditor();
  const list = useRef<HTMLDivElement>(null);
  const canRecord = editor.canComment && editor.flags.isOn("enable-creative-tools-new-audio-comments");

  const showNewest = (result: CommentActionResult) => {
    if (!result.error) list.current?.scrollTo({ top: list.current.scrollHeight, behavior: "smooth" });
    return result;
  };
  return (
    <>
      <div ref={list} className={styles.list}>
        {comments.map((comment) => (
          <CommentCard key={comment.comment_id} comment={comment} />
        ))}
        {comments.length === 0 && <p className={styles.none}>{t("comments:noCommentsText")}</p>}
      </div>
      {editor.canComment && (
        <footer className={styles.footer}>
          <NewCommentForm
            text={draft}
            onChangeText={onChangeDraft}
            onRecording={onRecording}
            addComment={async (text) => showNewest(await addComment(editor, text))}
            addAudioComment={
              canRecord
                ? async (recording, duration) =>
                    showNewest(await addAudioComment(editor, recording, duration))
                : undefined
            }
          />
        </footer>
      )}
    </>
  );
});
