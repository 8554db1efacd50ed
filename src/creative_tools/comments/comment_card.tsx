/*
 * Shows one comment with its author, its age and a menu of what the reader may do with it, and
 * swaps the text for a form while it is edited. The draft comes from discussion.changeOf, and the
 * card itself remembers just whether the form is open. Deleting and approving share one
 * useOneAtATime, and a spinner takes the place of the menu while one of them, or the sending of an
 * edit, is under way.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import type { ItemComment } from "../../core/records/item";
import { Avatar } from "../../design/core/avatar";
import { Button } from "../../design/core/button";
import { CardHeader } from "../../design/core/card_header";
import { CircularProgress } from "../../design/core/circular_progress";
import { useOneAtATime } from "../../core/utils/one_at_a_time";
import { MoreOptionsMenu, type MoreOptionsMenuAction } from "../../design/inputs/more_options_menu";
import { POPOVER_ORIGIN_TOP_LEFT, POPOVER_ORIGIN_TOP_RIGHT } from "../../design/inputs/popover_alignment";
import { trustedMediaUrl } from "../../media";
import { dayjs, useText } from "../../strings";
import { useEditor } from "../editor_context";
import type { Discussion } from "../host";
import styles from "./comments.module.css";
import { NewCommentForm } from "./new_comment_form";

/**
 * Counted as string length: a text of 180 is shown whole, one of 181 is cut to 180 and an
 * ellipsis.
 */
const FOLDED_LENGTH = 180;

interface Props {
  comment: ItemComment;
  discussion: Discussion;
}

export const CommentCard = observer(function CommentCard({ comment, discussion }: Props) {
  const t = useText();
  const { canComment } = useEditor();
  const { author, permissions, is_blog_comment: isFromBlog, is_approved, audio_url } = comment;
  const change = discussion.changeOf(comment);
  const { isBusy: isDeciding, run } = useOneAtATime();
  const isBusy = isDeciding || change.isBusy;
  // Read when the card mounts: a draft that was begun and isn't on its way opens the form at once,
  // so it can be finished. One that is being sent starts as plain text.
  const [isBeingEdited, setBeingEdited] = useState(change.isBegun && !change.isBusy);

  /** The new words stand there at once. Those that aren't taken can be sent again, or given up. */
  const submit = async () => {
    // The form closes before the sending starts, and the card shows change.text while that is
    // busy. If send answers false, the form opens again on the same draft. With no change begun,
    // nothing is sent and the form just stays closed.
    setBeingEdited(false);
    if (change.isBegun && !(await change.send())) setBeingEdited(true);
  };
  const cancel = () => {
    change.drop();
    setBeingEdited(false);
  };
  // A condition that isn't met leaves false in the list. Deleting depends on the comment's own
  // permission alone, while approving and editing also need canComment. A voice comment has no
  // text to edit, so audio_url rules that out.
  const actions: (MoreOptionsMenuAction | false)[] = [
    permissions.can_delete_comment && {
      title: t("comments:deleteComment"),
      isDangerAction: true,
      onClick: () => void run(() => discussion.delete(comment)),
    },
    canComment &&
      permissions.can_approve_comment &&
      !is_approved && {
        title: t("comments:approveComment"),
        onClick: () => void run(() => discussion.approve(comment)),
      },
    canComment &&
      permissions.can_edit_comment &&
      !audio_url && { title: t("comments:editComment"), onClick: () => setBeingEdited(true) },
  ];
  // Filtered before rendering, so that a reader with no choices gets no menu button instead of an
  // empty menu.
  const shownActions = actions.filter((action) => action !== false);

  // create_date is in seconds since 1970. A server clock slightly ahead of this device can put it
  // in the future, and the subheader then says "now" instead of a time to come.
  const date = dayjs.unix(comment.create_date);
  const name = author.display_name;
  return (
    <article
      className={styles.card}
      aria-label={t(isFromBlog ? "comments:blogCommentAriaLabel" : "comments:commentAriaLabel", {
        author: name,
        date,
      })}
    >
      <CardHeader
        className={styles.header}
        avatar={<Avatar src={author.profile_photo_url} />}
        title={isFromBlog ? t("comments:blogDisplayName", { name }) : name}
        subheader={date.isBefore(dayjs()) ? date.fromNow() : t("comments:now")}
        action={
          isBusy ? (
            <CircularProgress size={24} />
          ) : (
            shownActions.length > 0 && (
              <MoreOptionsMenu
                actions={shownActions}
                anchorOrigin={POPOVER_ORIGIN_TOP_LEFT}
                transformOrigin={POPOVER_ORIGIN_TOP_RIGHT}
              />
            )
          )
        }
      />
      {isBeingEdited ? (
        <NewCommentForm words={change} onSubmit={() => void submit()} onCancel={cancel} />
      ) : (
        <CommentContent comment={comment} text={(change.isBusy ? change.text : comment.text) ?? ""} />
      )}
    </article>
  );
});

const CommentContent = observer(function CommentContent({
  comment: { audio_url, is_approved },
  text,
}: {
  comment: ItemComment;
  /**
   * The new wording while an edit is being sent, otherwise that of the comment.
   */
  text: string;
}) {
  const t = useText();
  const isLong = text.length > FOLDED_LENGTH;
  // Set once from the first text. If a longer text arrives later, it stays unfolded until the
  // button is pressed, and one that has become short is shown whole because isLong is checked as
  // well. Opening the edit form unmounts this component, so after an edit the folding starts
  // afresh.
  const [isFolded, setFolded] = useState(isLong);
  return (
    <>
      {audio_url ? (
        // oxlint-disable-next-line jsx-a11y/media-has-caption -- nobody has written down what was said
        <audio controls preload="metadata" src={trustedMediaUrl(audio_url)} className={styles.voice} />
      ) : (
        <p className={styles.text}>{isFolded && isLong ? `${text.slice(0, FOLDED_LENGTH)}…` : text}</p>
      )}
      {!is_approved && <p className={styles.pending}>{t("comments:pendingApproval")}</p>}
      {isLong && !audio_url && (
        <Button
          size="small"
          color="primary"
          testId=":show-expand-btn"
          className={styles.fold}
          onClick={() => setFolded(!isFolded)}
        >
          {t(isFolded ? "comments:showMore" : "comments:showLess")}
        </Button>
      )}
    </>
  );
});
