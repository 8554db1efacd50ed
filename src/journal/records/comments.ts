import { runInAction } from "mobx";
import { accountService } from "../../console/account/account_service";
import { alertService } from "../../console/alerts/alert_service";
import { getReply } from "../../console/data/ask_service";
import { ClassDataManagerEvents } from "../../console/data/class_data_manager";
import { router } from "../../console/router/console_router";
import { callbacksService } from "../../core/callbacks/callbacks_service";
import type { CommentsReply, ItemComment, ItemRecord } from "../../core/records/item";
import { getActingPersonId } from "./acting_person";
import { changePost, orTell } from "./change_post";
import type { HeldComment, HeldItem } from "./held_item";
import { COMMENT_DECIDED, isDeletionConfirmed, lowerWaitingCount } from "./moderation";
import { forgetTranslation } from "./translation";

// As with all that people decide about posts: failures are told here, and null says that nothing has changed.

/** The name, address and check of a visitor of a class blog. */
export type AnonymousUserInfo = Record<string, string>;

const SHOWN_AT_FIRST = 5;

export const COMMENT_ENDPOINTS = {
  journal: "/api/item/add_comment",
  blog: "/api/class/blog/public/add_comment",
  visitor: "/api/class/blog/public/add_anonymous_comment",
} as const;

const routeClass = () => router.current?.params.classId;

/** Without a person, somebody of the class picks their name. */
export async function addCommentWithUserId(
  endpoint: string,
  item: HeldItem,
  userId: string | null | undefined,
  text: string | undefined,
): Promise<CommentsReply | null> {
  if (!hasText(text)) return null;
  const user_id = userId ?? (await getActingPersonId(item.class_id));
  return user_id ? addComment(endpoint, item, text, { user_id }) : null;
}

export async function addCommentWithAnonymousUserInfo(
  endpoint: string,
  item: HeldItem,
  visitor: AnonymousUserInfo,
  text: string | undefined,
): Promise<CommentsReply | null> {
  return hasText(text) ? addComment(endpoint, item, text, visitor) : null;
}

function hasText(text: string | undefined): text is string {
  if (!text?.trim()) alertService.openAlertModal(null, "Sorry, please enter your comment.");
  return Boolean(text?.trim());
}

async function addComment(
  endpoint: string,
  item: HeldItem,
  comment_text: string,
  author: AnonymousUserInfo,
): Promise<CommentsReply | null> {
  const { item_id } = item;
  const params = { ...author, item_id, comment_text, class_id: routeClass() };
  const reply = await orTell(changePost<CommentsReply>(endpoint, params));
  if (reply) {
    setComments(item, reply);
    runInAction(() => (item.newCommentText = undefined));
  }
  return reply;
}

/** Feeds keep only the last ones, unless somebody has asked for all. */
export function setComments(item: HeldItem, { comments, num_comments }: CommentsReply): void {
  const objects = item.showingAllComments ? comments.objects : comments.objects.slice(-SHOWN_AT_FIRST);
  runInAction(() => Object.assign(item, { comments: { objects }, num_comments }));
}

export async function loadAllComments(item: HeldItem, isOnBlog = false): Promise<void> {
  const endpoint = isOnBlog ? "/api/class/blog/public/get_item" : "/api/item_v2";
  const params = {
    item_id: item.item_id,
    user_id: accountService.personId,
    class_id: routeClass(),
  };
  const reply = await orTell(getReply<{ item: ItemRecord }>(endpoint, params));
  if (!reply) return;
  const { comments, num_comments } = reply.item;
  runInAction(() => Object.assign(item, { comments, num_comments, showingAllComments: true }));
}

export async function editComment(
  comment: HeldComment,
  classId: string | undefined,
  text: string,
): Promise<ItemComment | null> {
  if (!text.trim()) {
    alertService.openAlertModal(null, "A valid comment must contain at least 1 character.");
    return null;
  }
  const params = { comment_id: comment.comment_id, comment_text: text, class_id: classId };
  const reply = await orTell(changePost<ItemComment>("/api/item/edit_comment", params));
  if (reply) {
    runInAction(() => {
      Object.assign(comment, reply);
      forgetTranslation(comment);
    });
  }
  return reply;
}

/** `item` is the post under which it stands, when that is on show. */
export async function deleteComment(comment: HeldComment, item?: HeldItem): Promise<CommentsReply | null> {
  if (!(await isDeletionConfirmed("comment"))) return null;
  const { comment_id, is_approved, class_id } = comment;
  const params = {
    item_id: item?.item_id ?? comment.item?.item_id,
    comment_id,
    lti_launch_id: router.current?.params.lti_launch_id,
  };
  const reply = await orTell(changePost<CommentsReply>("/api/item/delete_comment", params, comment));
  if (!reply) return null;
  if (item) setComments(item, reply);
  if (!is_approved) lowerWaitingCount(comment.item?.class_id ?? class_id);
  callbacksService.notify(COMMENT_DECIDED, comment_id);
  callbacksService.notify(ClassDataManagerEvents.ITEM_COUNT_UPDATED);
  return reply;
}
