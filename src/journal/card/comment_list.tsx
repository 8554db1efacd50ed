/*
 * Joins the comments of a post to the tools under each of them: translation, and either the
 * actions or the form that changes the comment. The card holds what these parts share, namely
 * whether all comments are shown and which one is being edited. An action writes to the card or
 * calls a moderation function, and the observers that read the changed state draw again.
 */
import { observer } from "mobx-react-lite";
import { ButtonBase } from "../../design/core/button_base";
import { CircularProgress } from "../../design/core/circular_progress";
import { Check } from "../../design/icons/check";
import { Delete } from "../../design/icons/delete";
import { t } from "../../strings";
import { PostComments } from "../post/post_comments";
import { changedComment, loadAllComments } from "../records/comments";
import { approveComment, deleteComment } from "../records/moderation";
import type { PostComment } from "../records/posts";
import { canTranslate, getTranslateMessage, translateComment } from "../records/translation";
import { CommentForm } from "./comment_form";
import styles from "./comment_list.module.css";
import type { FeedCard } from "./feed_card";

interface CommentListProps {
  card: FeedCard;
  /** The one that somebody came for. */
  selectedCommentId?: string;
}

/** What people have said to a post, and what one may do about it. */
export const CommentList = observer(function CommentList({ card, selectedCommentId }: CommentListProps) {
  const { item } = card;
  // The flag is set only after the comments have loaded. If loading rejects, it stays as it was
  // and the list goes on showing the latest ones.
  const showAll = async () => {
    await loadAllComments(item, card.place);
    card.showsAllComments = true;
  };
  return (
    <PostComments
      item={item}
      showsAll={card.showsAllComments}
      onShowAll={showAll}
      selectedCommentId={selectedCommentId}
      drawTools={(comment) => <CommentTools card={card} comment={comment} />}
    />
  );
});

interface CommentToolsProps {
  card: FeedCard;
  comment: PostComment;
}

const CommentTools = observer(function CommentTools(props: CommentToolsProps) {
  const { card, comment } = props;
  // Compared by id, not by object, so the form stays open if a reload puts a new object in the
  // comment's place. With no comment being edited the left side is undefined.
  const isBeingEdited = card.commentBeingEdited?.comment_id === comment.comment_id;
  return (
    <>
      <CommentTranslation comment={comment} />
      {isBeingEdited ? <CommentEditor {...props} /> : <CommentActions {...props} />}
    </>
  );
});

/** The way to what a comment says in one's own language, and back. */
export const CommentTranslation = observer(function CommentTranslation({
  comment,
}: {
  comment: PostComment;
}) {
  if (!canTranslate(comment)) return null;
  return (
    <ButtonBase className={styles.action} onClick={() => void translateComment(comment)}>
      {getTranslateMessage(comment)}
    </ButtonBase>
  );
});

const CommentActions = observer(function CommentActions({ card, comment }: CommentToolsProps) {
  const { can_delete_comment, can_approve_comment, can_edit_comment } = comment.permissions;
  // The right to delete is the gate for all actions: without it neither editing nor approving is
  // offered, whatever the other two permissions say.
  if (!can_delete_comment) return null;
  if (comment.isBusy) return <CircularProgress size={16} className={styles.busy} />;
  const isVoice = comment.type === "audio";
  const edit = () => (card.commentBeingEdited = comment);
  // Also chooses the look and whether deleting is offered. A written comment that isn't approved,
  // seen by somebody who can't approve it, makes all three conditions of the delete button false,
  // so only editing can remain; a voice comment in the same state can still be deleted.
  const isToDecide = !comment.is_approved && can_approve_comment;
  const named = (deed: string) => `${deed}: ${comment.author.display_name}`;
  return (
    <>
      {!isVoice && can_edit_comment && (
        <ButtonBase aria-label={named(t("comments:editComment"))} className={styles.action} onClick={edit}>
          {t("comments:editComment")}
        </ButtonBase>
      )}
      <span className={isToDecide ? styles.decisions : undefined}>
        {isToDecide && (
          <ButtonBase
            aria-label={named(t("comments:approveComment"))}
            className={styles.approve}
            onClick={() => void approveComment(comment, card.item.item_id)}
          >
            <Check size={16} />
            {t("comments:approveComment")}
          </ButtonBase>
        )}
        {(isToDecide || comment.is_approved || isVoice) && (
          <ButtonBase
            aria-label={named(t("comments:deleteComment"))}
            className={isToDecide ? styles.delete : styles.action}
            testId=":delete-comment-btn"
            onClick={() => void deleteComment(comment, card.item)}
          >
            {isToDecide && <Delete size={16} />}
            {t("comments:deleteComment")}
          </ButtonBase>
        )}
      </span>
    </>
  );
});

function CommentEditor({ card, comment }: CommentToolsProps) {
  // Serves for both ends of the form, sent or given up, since either way the actions come back in
  // its place.
  const close = () => (card.commentBeingEdited = null);
  return <CommentForm draft={changedComment(comment, card.item)} onClose={close} />;
}
