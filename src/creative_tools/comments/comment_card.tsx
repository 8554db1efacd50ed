import { useState } from "react";
import type { ItemComment } from "../../core/records/item";
import { Avatar } from "../../design/core/avatar";
import { Button } from "../../design/core/button";
import { CardHeader } from "../../design/core/card_header";
import { CircularProgress } from "../../design/core/circular_progress";
import { MoreOptionsMenu, type MoreOptionsMenuAction } from "../../design/inputs/more_options_menu";
import { POPOVER_ORIGIN_TOP_LEFT, POPOVER_ORIGIN_TOP_RIGHT } from "../../design/inputs/popover_alignment";
import { trustedMediaUrl } from "../../media";
import { dayjs, useText } from "../../strings";
import { useEditor } from "../editor_context";
import {
  approveComment,
  deleteComment,
  editComment,
  tellFailure,
  type CommentActionResult,
} from "./comment_actions";
import styles from "./comments.module.css";
import { NewCommentForm } from "./new_comment_form";

const FOLDED_LENGTH = 180;

export function CommentCard({ comment }: { comment: ItemComment }) {
  const t = useText();
  const editor = useEditor();
  const { author, permissions, is_blog_comment: isFromBlog, is_approved, audio_url, text = "" } = comment;
  const [isBusy, setBusy] = useState(false);
  const [editedText, setEditedText] = useState<string>();

  const run = async (action: () => Promise<CommentActionResult>) => {
    setBusy(true);
    const result = await action();
    if (result.open) {
      setBusy(false);
      if (result.error) void tellFailure(result.error);
    }
    return result;
  };
  const actions: (MoreOptionsMenuAction | false)[] = [
    permissions.can_delete_comment && {
      title: t("comments:deleteComment"),
      isDangerAction: true,
      onClick: () => void run(() => deleteComment(editor, comment)),
    },
    editor.canComment &&
      permissions.can_approve_comment &&
      !is_approved && {
        title: t("comments:approveComment"),
        onClick: () => void run(() => approveComment(editor, comment)),
      },
    editor.canComment &&
      permissions.can_edit_comment &&
      !audio_url && { title: t("comments:editComment"), onClick: () => setEditedText(text) },
  ];
  const shownActions = actions.filter((action) => action !== false);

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
      {editedText === undefined ? (
        <CommentContent comment={comment} />
      ) : (
        <NewCommentForm
          text={editedText}
          onChangeText={setEditedText}
          onCancel={() => setEditedText(undefined)}
          addComment={async (newText) => {
            setEditedText(undefined);
            if (newText === text) return { open: true };
            const result = await run(() => editComment(editor, comment, newText));
            // To be sent again, or given up.
            if (result.error) setEditedText(newText);
            return result;
          }}
        />
      )}
    </article>
  );
}

function CommentContent({ comment: { audio_url, text = "", is_approved } }: { comment: ItemComment }) {
  const t = useText();
  const isLong = text.length > FOLDED_LENGTH;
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
}
