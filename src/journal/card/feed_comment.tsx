/*
 * Draws a comment as a card of its own: its author on top, then a small picture of the post, which
 * opens the post's modal, beside the words and their translation. Instructors get buttons to
 * approve or delete it while it is unapproved. The comment's isBusy and is_approved drive what the
 * header shows, so the card itself keeps no state.
 */
import { observer } from "mobx-react-lite";
import { accountStore } from "../../core/account/account_store";
import { getAdjustedImageUrl } from "../../core/utils/resizable_image_url";
import { Avatar } from "../../design/core/avatar";
import { Button } from "../../design/core/button";
import { ButtonBase } from "../../design/core/button_base";
import { CircularProgress } from "../../design/core/circular_progress";
import { Check } from "../../design/icons/check";
import { Delete } from "../../design/icons/delete";
import { openItemModal } from "../dialogs";
import { CommentWords } from "../post/post_comments";
import { nameDeed } from "../records/item_label";
import { approveComment, deleteComment } from "../records/moderation";
import type { PostComment } from "../records/posts";
import { CommentTranslation } from "./comment_list";
import styles from "./feed_comment.module.css";

/**
 * Width and height alike, as passed to getAdjustedImageUrl.
 */
const POST_PICTURE = 200;

/** A comment that waits for approval, beside the post that it belongs to. */
export const FeedComment = observer(function FeedComment({ comment }: { comment: PostComment }) {
  // The item may be absent, so everything read from it below allows for that: no picture, no line
  // about whose work it is, and a click that does nothing.
  const { author, item } = comment;
  // The first person is named and the others are only counted: Ann, Ben and Cleo give "Item by Ann
  // +2 more", Ann alone just "Item by Ann". An empty list leaves first undefined and drops the
  // line.
  const [first, ...others] = item?.people_tags.objects ?? [];
  // Without a key this stays falsy, and the button to the post is drawn with no image in it.
  const picture =
    item?.main_image_resize_key &&
    getAdjustedImageUrl(item.main_image_resize_key, POST_PICTURE, POST_PICTURE, true);
  // A spinner takes the place of both buttons while the comment is busy, so no second decision can
  // be given from this card meanwhile. Once the comment is approved the buttons are gone for good,
  // even if the card still stands in the list.
  return (
    <article
      aria-label={`Comment: ${author.display_name}`}
      data-testid=":pending-feed-comment"
      className={styles.card}
    >
      <header className={styles.header}>
        <Avatar src={author.profile_photo_url} size={40} imageOnly />
        <b className={styles.name} dir="auto">
          {author.display_name}
        </b>
        {comment.isBusy ? (
          <CircularProgress size={28} />
        ) : (
          accountStore.isInstructor() &&
          !comment.is_approved && (
            <>
              <Button
                variant="contained"
                color="secondary"
                size="small"
                testId=":approve-comment"
                aria-label={`Approve: ${author.display_name}`}
                startIcon={<Check size={18} />}
                onClick={() => void approveComment(comment)}
              >
                Approve
              </Button>
              <Button
                variant="outlined"
                color="error"
                size="small"
                testId=":delete-comment"
                aria-label={`Delete: ${author.display_name}`}
                startIcon={<Delete size={18} />}
                onClick={() => void deleteComment(comment)}
              >
                Delete
              </Button>
            </>
          )
        )}
      </header>
      <div className={styles.body}>
        <ButtonBase
          aria-label={nameDeed("Open post in modal", item)}
          className={styles.post}
          onClick={() => item && openItemModal(item.item_id)}
        >
          {picture && <img src={picture} alt="" className={styles.picture} />}
        </ButtonBase>
        <div className={styles.words}>
          <b>
            {[author.display_name, comment.is_blog_comment && "(from blog)", "commented:"]
              .filter(Boolean)
              .join("\u00a0")}
          </b>
          <CommentWords comment={comment} />
          <CommentTranslation comment={comment} />
          {first && (
            <p className={styles.by}>
              Item by {first.display_name}
              {others.length > 0 && ` +${others.length} more`}
            </p>
          )}
        </div>
      </div>
    </article>
  );
});
