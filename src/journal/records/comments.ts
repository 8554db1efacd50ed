import { runInAction } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { router } from "../../console/router/console_router";
import { accountStore } from "../../core/account/account_store";
import type { CommentsReply, ItemComment } from "../../core/records/item";
import { choose } from "../../design/dialogs/ask";
import { t } from "../../strings";
import { PLACES } from "./begun_words";
import { sendChange } from "./change_post";
import { draftFor, type Draft, type Writer } from "./draft";
import { reloadItem, type PostPlace } from "./load_item";
import { forgetTranslation, posts, type Post, type PostComment } from "./posts";

export const COMMENT_ENDPOINTS = {
  journal: "/api/item/add_comment",
  blog: "/api/class/blog/public/add_comment",
} as const;

const routeClass = () => router.current?.params.classId;

/** What somebody begins to say to a post. */
export function newComment(
  post: Post,
  writer: Writer | null,
  endpoint: string = COMMENT_ENDPOINTS.journal,
): Draft {
  const { item_id } = post;
  return draftFor(post, {
    writer,
    place: PLACES.comment(item_id),
    async send(comment_text, key) {
      const params = { user_id: writer?.person_id, item_id, comment_text, class_id: routeClass() };
      posts.updateComments(post, await sendChange<CommentsReply>(endpoint, params, { item_id }, key));
      return true;
    },
  });
}

/** New words for a comment; `post` is the one under which it stands. */
export function changedComment(comment: PostComment, post: Post): Draft {
  const { comment_id } = comment;
  const { item_id, class_id } = post;
  return draftFor(comment, {
    writer: accountStore.currentUser,
    place: PLACES.change(item_id, comment_id),
    // A translation is no text of its author.
    original: () => (comment.showing_translation ? comment.original_text : comment.text) ?? "",
    async send(comment_text, key) {
      const params = { comment_id, comment_text, class_id };
      const subject = { item_id, comment_id };
      const reply = await sendChange<ItemComment>("/api/item/edit_comment", params, subject, key);
      runInAction(() => {
        forgetTranslation(comment);
        Object.assign(comment, reply);
      });
      return true;
    },
  });
}

/**
 * Before somebody goes on to other posts: what they don't send then stands here again when they come back. False when they
 * stay.
 */
export async function offerToSendComment(post: Post): Promise<boolean> {
  const draft = newComment(post, accountStore.currentUser);
  if (!draft.canSend) return true;
  const answer = await choose(
    { title: "Your comment hasn't been posted yet.", message: draft.text, onEscape: "stay" },
    {
      stay: undefined,
      later: { text: "Not Now", tone: "CANCEL" },
      post: { text: t("comments:postComment"), tone: "NEUTRAL", autoFocus: true },
    },
  );
  return answer === "post" ? draft.send() : answer === "later";
}

/** Lists bring only the latest ones. */
export async function loadAllComments(post: Post, place?: PostPlace): Promise<void> {
  if (post.comments.objects.length < post.num_comments) {
    await orTell(reloadItem(post, place, { class_id: routeClass() }));
  }
}
