import { runInAction } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { router } from "../../console/router/console_router";
import type { CommentsReply, ItemComment } from "../../core/records/item";
import { choose, tell } from "../../design/dialogs/ask";
import { t } from "../../strings";
import { getActingPersonId } from "./acting_person";
import { begunChangesUnder, sendUnder, sendWords } from "./begun_words";
import { sendChange } from "./change_post";
import { reloadItem, type PostPlace } from "./load_item";
import { forgetTranslation, posts, type Post, type PostComment } from "./posts";

// As with all that people decide about posts: failures are told here, and false says that nothing has changed.

export const COMMENT_ENDPOINTS = {
  journal: "/api/item/add_comment",
  blog: "/api/class/blog/public/add_comment",
} as const;

const routeClass = () => router.current?.params.classId;

/** Without a person, somebody of the class picks their name. */
export async function addCommentWithUserId(
  endpoint: string,
  post: Post,
  userId: string | null | undefined,
  comment_text: string | undefined,
): Promise<boolean> {
  if (!comment_text?.trim()) {
    void tell({ message: "Sorry, please enter your comment." });
    return false;
  }
  const { item_id } = post;
  const user_id = userId ?? (await getActingPersonId(post.class_id));
  if (user_id === undefined) return false;
  const params = { user_id, item_id, comment_text, class_id: routeClass() };
  const request = sendChange<CommentsReply>(endpoint, params);
  const reply = await sendUnder(request, post, "newCommentText");
  if (reply) posts.updateComments(post, reply);
  return reply !== undefined;
}

/**
 * Before somebody goes on to other posts: what they don't send then stands here again when they come back. False when they
 * stay.
 */
export async function offerToSendComment(post: Post): Promise<boolean> {
  const { newCommentText: text, newCommentBy } = post;
  if (!text?.trim()) return true;
  const answer = await choose(
    { title: "Your comment hasn't been posted yet.", message: text, onEscape: "stay" },
    {
      stay: undefined,
      later: { text: "Not Now", tone: "CANCEL" },
      post: { text: t("comments:postComment"), tone: "NEUTRAL", autoFocus: true },
    },
  );
  if (answer !== "post") return answer === "later";
  return addCommentWithUserId(COMMENT_ENDPOINTS.journal, post, newCommentBy, text);
}

/** Lists bring only the latest ones. */
export async function loadAllComments(post: Post, place?: PostPlace): Promise<void> {
  if (post.comments.objects.length < post.num_comments) {
    await orTell(reloadItem(post, place, { class_id: routeClass() }));
  }
}

/** `post` is the one under which it stands. */
export async function editComment(comment: PostComment, post: Post, comment_text: string): Promise<boolean> {
  if (!comment_text.trim()) {
    void tell({ message: "A valid comment must contain at least 1 character." });
    return false;
  }
  const { item_id, class_id } = post;
  const { comment_id } = comment;
  const params = { comment_id, comment_text, class_id };
  const request = sendChange<ItemComment>("/api/item/edit_comment", params, { item_id, comment_id });
  const reply = await sendWords(request, comment_text, () =>
    begunChangesUnder(post).keep(comment_id, undefined),
  );
  if (!reply) return false;
  runInAction(() => {
    forgetTranslation(comment);
    Object.assign(comment, reply);
  });
  return true;
}
