/*
 * Ends a post with a row of actions, or with the comment form in its place. One state decides
 * which: the comment button opens a new form, words begun earlier open it at once, and closing the
 * form brings the row back. The permissions of the post and its attachment settle which actions
 * there are.
 */
import { observer } from "mobx-react-lite";
import { Suspense, useState } from "react";
import { webHref } from "../../canvas";
import { ItemType } from "../../core/records/enums";
import { lazyComponent } from "../../core/utils/load_on_demand";
import { CircularProgress } from "../../design/core/circular_progress";
import { Comment } from "../../design/icons/comment";
import { Expand } from "../../design/icons/expand";
import { MoreOptionsMenu } from "../../design/inputs/more_options_menu";
import { useText } from "../../strings";
import { getShareLink, openShareMenu, PostAction, type Post } from "../../journal";
import { visitor } from "../visitor";
import styles from "./comment_footer.module.css";

/**
 * Its code is fetched when a form first opens, so readers who write nothing don't load it. The
 * Suspense below shows a spinner meanwhile.
 */
const CommentEditor = lazyComponent(() => import("./comment_editor"));

/** What everybody may do with a post: say something to it, and share it. */
export const CommentFooter = observer(function CommentFooter({
  item,
  isAlone,
}: {
  item: Post;
  isAlone: boolean;
}) {
  const t = useText();
  const { can_comment, can_share } = item.permissions;
  // Words that were begun here stand in their field again.
  const [form, setForm] = useState<"closed" | "resumed" | "new">(() =>
    can_comment && visitor.comments.get(item.item_id)?.isBegun ? "resumed" : "closed",
  );
  // Only a post that stands alone offers its PDF; in a list this stays undefined and the button is
  // left out.
  const pdf = isAlone && item.primary_item_type === ItemType.PDF ? webHref(item.attachment?.url) : undefined;
  // This has to come after the hooks above, which React needs in the same order at each render.
  if (!can_comment && !can_share && !pdf) return <div className={styles.end} />;
  // Only "new" takes the focus. A "resumed" form opened by itself, so it must not pull the reader
  // down to it.
  if (form !== "closed") {
    return (
      <footer className={styles.footer}>
        <Suspense fallback={<CircularProgress size={24} className={styles.waiting} />}>
          <CommentEditor item={item} takesFocus={form === "new"} onClose={() => setForm("closed")} />
        </Suspense>
      </footer>
    );
  }
  return (
    <footer className={styles.footer}>
      {can_comment && (
        <PostAction icon={Comment} aria-label={t("comments:addComment")} onClick={() => setForm("new")}>
          {t("journalFeed:comment")}
        </PostAction>
      )}
      <span className={styles.others}>
        {pdf && <PostAction icon={Expand} aria-label="Open PDF" href={pdf} target="_blank" />}
        {can_share && (
          <MoreOptionsMenu
            actions={[
              {
                title: t("moreOptionsMenu:shareItem"),
                onClick: () => openShareMenu({ item, shareLink: getShareLink(window.location.origin, item) }),
              },
            ]}
          />
        )}
      </span>
    </footer>
  );
});
