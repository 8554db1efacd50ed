/*
 * Draws the comments of a post: the tail of the list or all of it, each row with its author, its
 * words or recording, and a mark while approval is pending. Whether all are shown is decided by
 * the caller, which gets the press through `onShowAll` and answers with a new `showsAll`. The
 * words are drawn by a component of their own, which other code can use without the row.
 */
import { observer } from "mobx-react-lite";
import { type ReactNode } from "react";
import { AudioPlayer } from "../../console/elements/audio_player";
import { ButtonBase } from "../../design/core/button_base";
import { CircularProgress } from "../../design/core/circular_progress";
import { joinClasses } from "../../design/core/join_classes";
import { useOneAtATime } from "../../core/utils/one_at_a_time";
import { Comment } from "../../design/icons/comment";
import { Linkify } from "../../design/text/linkify";
import { t } from "../../strings";
import type { Post, PostComment } from "../records/posts";
import styles from "./post_comments.module.css";

const SHOWN_AT_FIRST = 5;

interface PostCommentsProps {
  item: Post;
  /** Otherwise only the latest ones. */
  showsAll: boolean;
  /** Loads the others and shows them. */
  onShowAll: () => Promise<void>;
  /** The one that somebody came for. */
  selectedCommentId?: string;
  /** What one may do with a comment, below its words. */
  drawTools?: (comment: PostComment) => ReactNode;
}

/** What people have said to a post. */
export const PostComments = observer(function PostComments(props: PostCommentsProps) {
  const { item, showsAll, onShowAll, selectedCommentId, drawTools } = props;
  // Stands before the early return below, since React needs the same hooks to run on every render.
  const loading = useOneAtATime();
  // A negative start counts from the end: of 8 loaded comments the last 5 stay, in their order,
  // and of 3 all stay.
  const comments = showsAll ? item.comments.objects : item.comments.objects.slice(-SHOWN_AT_FIRST);
  // `num_comments` can be above what is loaded. With 4 counted and none loaded, the frame is still
  // drawn, as its button is then the only way to them.
  if (!comments.length && !item.num_comments) return null;
  return (
    <div className={styles.comments}>
      <Comment size={20} title={t("journalFeed:comments")} />
      <div className={styles.list}>
        {item.num_comments > comments.length && !showsAll && (
          <ButtonBase
            className={styles.all}
            disabled={loading.isBusy}
            onClick={() => void loading.run(onShowAll)}
          >
            {t("common:feedItemViewAllComments")}
            {loading.isBusy && <CircularProgress size={14} aria-hidden />}
          </ButtonBase>
        )}
        <ul>
          {comments.map((comment) => (
            <ListedComment
              key={comment.comment_id}
              comment={comment}
              isSelected={comment.comment_id === selectedCommentId}
              drawTools={drawTools}
            />
          ))}
        </ul>
      </div>
    </div>
  );
});

interface ListedCommentProps extends Pick<PostCommentsProps, "drawTools"> {
  comment: PostComment;
  isSelected: boolean;
}

const ListedComment = observer(function ListedComment({
  comment,
  isSelected,
  drawTools,
}: ListedCommentProps) {
  // `is_approved` decides only about the mark: a comment that waits is listed with its words like
  // the others.
  const { comment_id, author, is_blog_comment, is_approved } = comment;
  const name = author.display_name;
  return (
    <li id={`comment-${comment_id}`} className={joinClasses(styles.comment, isSelected && styles.selected)}>
      <b>{is_blog_comment ? t("comments:blogDisplayName", { name }) : name}</b>{" "}
      <CommentWords comment={comment} />
      {!is_approved && (
        <i data-testid=":comment-pending-approval" className={styles.pending}>
          {t("comments:pendingApproval")}
        </i>
      )}
      {drawTools?.(comment)}
    </li>
  );
});

/** What was written or said. */
export const CommentWords = observer(function CommentWords({ comment }: { comment: PostComment }) {
  // A recording without an address falls through to the text, so the player is never given an
  // empty source.
  return comment.type === "audio" && comment.audio_url ? (
    <AudioPlayer audio={comment.audio_url} preload="metadata" className={styles.voice} />
  ) : (
    <span dir="auto" data-testid=":comment-text" className={styles.text}>
      <Linkify>{comment.text}</Linkify>
    </span>
  );
});
