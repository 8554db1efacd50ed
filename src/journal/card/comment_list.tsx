import { runInAction } from "mobx";
import { observer } from "mobx-react-lite";
import { useRef, useState } from "react";
import { accountService } from "../../console/account/account_service";
import { AudioPlayer } from "../../console/elements/audio_player";
import { ButtonBase } from "../../design/core/button_base";
import { CircularProgress } from "../../design/core/circular_progress";
import { joinClasses } from "../../design/core/palette";
import { Check } from "../../design/icons/check";
import { Comment } from "../../design/icons/comment";
import { Delete } from "../../design/icons/delete";
import { Linkify } from "../../design/text/linkify";
import { t } from "../../strings";
import { editComment, loadAllComments } from "../records/comments";
import { approveComment, deleteComment } from "../records/moderation";
import type { PostComment } from "../records/posts";
import { canTranslate, getTranslateMessage, translateComment } from "../records/translation";
import { CommentForm } from "./comment_form";
import styles from "./comment_list.module.css";
import type { FeedCard } from "./feed_card";

const SHOWN_AT_FIRST = 5;

interface CommentListProps {
  card: FeedCard;
  /** The one that somebody came for. */
  selectedCommentId?: string;
}

export const CommentList = observer(function CommentList({ card, selectedCommentId }: CommentListProps) {
  const { item } = card;
  const [isLoading, setLoading] = useState(false);
  const comments = card.showsAllComments
    ? item.comments.objects
    : item.comments.objects.slice(-SHOWN_AT_FIRST);
  const showAll = async () => {
    setLoading(true);
    await loadAllComments(item, card.place);
    setLoading(false);
    runInAction(() => (card.showsAllComments = true));
  };
  if (!comments.length && !item.num_comments) return null;
  return (
    <div className={styles.comments}>
      <Comment size={20} title={t("journalFeed:comments")} />
      <div className={styles.list}>
        {item.num_comments > comments.length && !card.showsAllComments && (
          <ButtonBase className={styles.all} disabled={isLoading} onClick={() => void showAll()}>
            {t("common:feedItemViewAllComments")}
            {isLoading && <CircularProgress size={14} aria-hidden />}
          </ButtonBase>
        )}
        <ul>
          {comments.map((comment) => (
            <ListedComment
              key={comment.comment_id}
              {...{ card, comment }}
              isSelected={comment.comment_id === selectedCommentId}
            />
          ))}
        </ul>
      </div>
    </div>
  );
});

interface ListedCommentProps {
  card: FeedCard;
  comment: PostComment;
  isSelected: boolean;
}

const ListedComment = observer(function ListedComment({ card, comment, isSelected }: ListedCommentProps) {
  const { comment_id, author, is_blog_comment, is_approved } = comment;
  const name = author.display_name;
  return (
    <li id={`comment-${comment_id}`} className={joinClasses(styles.comment, isSelected && styles.selected)}>
      <b>{is_blog_comment ? t("comments:blogDisplayName", { name }) : name}</b>{" "}
      <CommentContent comment={comment} />
      {!is_approved && (
        <i data-testid=":comment-pending-approval" className={styles.pending}>
          {t("comments:pendingApproval")}
        </i>
      )}
      {card.commentBeingEdited?.comment_id === comment_id ? (
        <CommentEditor {...{ card, comment }} />
      ) : (
        <CommentActions {...{ card, comment }} />
      )}
    </li>
  );
});

/** What was written or said, and its translation. */
export const CommentContent = observer(function CommentContent({ comment }: { comment: PostComment }) {
  return (
    <>
      {comment.type === "audio" && comment.audio_url ? (
        <AudioPlayer audio={comment.audio_url} preload="metadata" className={styles.voice} />
      ) : (
        <span dir="auto" data-testid=":comment-text" className={styles.text}>
          <Linkify>{comment.text}</Linkify>
        </span>
      )}
      {canTranslate(comment) && (
        <ButtonBase className={styles.action} onClick={() => void translateComment(comment)}>
          {getTranslateMessage(comment)}
        </ButtonBase>
      )}
    </>
  );
});

const CommentActions = observer(function CommentActions({
  card,
  comment,
}: Omit<ListedCommentProps, "isSelected">) {
  const { can_delete_comment, can_approve_comment, can_edit_comment } = comment.permissions;
  if (!can_delete_comment) return null;
  if (comment.isBusy) return <CircularProgress size={16} className={styles.busy} />;
  const isVoice = comment.type === "audio";
  const edit = () => runInAction(() => (card.commentBeingEdited = comment));
  const remove = () => void deleteComment(comment, card.item);
  const isToDecide = !comment.is_approved && can_approve_comment;
  return (
    <>
      {!isVoice && can_edit_comment && (
        <ButtonBase className={styles.action} onClick={edit}>
          {t("comments:editComment")}
        </ButtonBase>
      )}
      {isToDecide ? (
        <span className={styles.decisions}>
          <ButtonBase
            className={styles.approve}
            onClick={() => void approveComment(comment, card.item.item_id)}
          >
            <Check size={16} />
            {t("comments:approveComment")}
          </ButtonBase>
          <ButtonBase className={styles.delete} testId=":delete-comment-btn" onClick={remove}>
            <Delete size={16} />
            {t("comments:deleteComment")}
          </ButtonBase>
        </span>
      ) : (
        (comment.is_approved || isVoice) && (
          <ButtonBase className={styles.action} testId=":delete-comment-btn" onClick={remove}>
            {t("comments:deleteComment")}
          </ButtonBase>
        )
      )}
    </>
  );
});

const CommentEditor = observer(function CommentEditor({
  card,
  comment,
}: Omit<ListedCommentProps, "isSelected">) {
  // A translation is no text of its author.
  const original = (comment.showing_translation ? comment.original_text : comment.text) ?? "";
  const [text, setText] = useState(original);
  const [isSaving, setSaving] = useState(false);
  const cameFrom = useRef(document.activeElement);
  const close = () => {
    runInAction(() => (card.commentBeingEdited = null));
    if (cameFrom.current instanceof HTMLElement) cameFrom.current.focus();
  };
  const save = async () => {
    setSaving(true);
    const reply = await editComment(comment, card.item, text);
    setSaving(false);
    if (reply) close();
  };
  return (
    <CommentForm
      photoUrl={accountService.profilePhotoUrl}
      text={text}
      onChangeText={setText}
      canSubmit={text !== original}
      isBusy={isSaving}
      onSubmit={() => void save()}
      onCancel={close}
    />
  );
});
