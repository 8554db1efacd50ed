import { runInAction } from "mobx";
import { afterWarning } from "../../console/alerts/after_warning";
import { orTell, tellError } from "../../console/alerts/or_tell";
import { classDataManager } from "../../console/data/class_data_manager";
import { leftLists } from "../../console/data/left_lists";
import { badgeCountsService } from "../../console/navigation/badge_counts_service";
import { router } from "../../console/router/console_router";
import { BackendError } from "../../core/api/api_error";
import { accountStore } from "../../core/account/account_store";
import type { RecordList } from "../../core/records/account";
import type { ApprovalInfoEntry, ApprovalReply, CommentsReply, ItemRecord } from "../../core/records/item";
import { ask, choose, tell, withSpinner } from "../../design/dialogs/ask";
import { t } from "../../strings";
import { getPostTitle } from "../item_modal/post_title";
import { offerToSendBegunComments } from "./begun_comments";
import { changePost, isOutdated, sendChange } from "./change_post";
import { isPublished } from "./is_published";
import { reloadItem } from "./load_item";
import { isWaiting, posts, type Post, type PostComment } from "./posts";
import { isUndecided, waitsForBlog } from "./undecided";

// What teachers and administrators decide about posts and comments. Each step asks first where it must, tells of a
// failure itself, and resolves to whether it has happened. Lists follow by themselves: they ask the records.

const isOrgAdmin = () => accountStore.currentRole === "org_admin";

/** Administrators of a school are reminded that the class has a teacher. */
function usuallyTeachers(things: string, question: string): string {
  return `Usually teachers like to manage the ${things} for their class. Are you sure you want to ${question}?`;
}

async function isAgreed(things: string, question: string): Promise<boolean> {
  return !isOrgAdmin() || ask({ message: usuallyTeachers(things, question) });
}

function isDeletionConfirmed(thing: "item" | "comment"): Promise<boolean> {
  const [title, loss] =
    thing === "item"
      ? ["Permanently Delete Post from Class?", "Deleted work cannot be recovered."]
      : ["Permanently Delete Comment from Class?", "Deleted comments cannot be recovered."];
  const message = isOrgAdmin() ? `${usuallyTeachers(`${thing}s`, `delete this ${thing}`)} ${loss}` : loss;
  return ask({ title, message, ok: "Delete", tone: "DANGER" });
}

/**
 * The only place where a decision changes what is held: the class's badge follows, and the list of students, which says
 * how many posts each of them has. `decided` is how much of what waited no longer does.
 */
function settle(classId: string | undefined, decided: number, change: () => void): void {
  runInAction(change);
  if (classId && decided) {
    // A reply of the service sets it right again.
    const { unapprovedItemCount } = badgeCountsService.getClassBadgeCounts(classId);
    const left = Math.max(0, unapprovedItemCount - decided);
    badgeCountsService.updateUnapprovedItemBadgeCount(classId, left);
  }
  classDataManager.noteStudentsChange();
}

/** The record shows a spinner in place of its buttons until the service has answered. */
async function whileBusy<Reply>(record: Post | PostComment, work: Promise<Reply>): Promise<Reply> {
  record.isBusy = true;
  try {
    return await work;
  } finally {
    record.isBusy = false;
  }
}

/** Whoever decides too late reads whose post it was: by then the next child's stands behind the dialog. */
function orTellWhose<Reply>(post: Post, request: Promise<Reply>): Promise<Reply | undefined> {
  const error_title = getPostTitle(post);
  return orTell(
    request.catch((error: unknown) => {
      if (!isOutdated(error)) throw error;
      const { errorDict } = error;
      const error_message = [errorDict.error_title, errorDict.error_message].filter(Boolean).join(" ");
      throw new BackendError({ ...errorDict, error_title, error_message });
    }),
  );
}

const launch = () => ({ lti_launch_id: router.current?.params.lti_launch_id });

/* Approving */

/** Rejects with an `ApiError`. */
async function approve(
  class_id: string | undefined,
  entries: readonly ApprovalInfoEntry[],
  params: object = {},
  subject?: { item_id?: string; comment_id?: string },
  shown?: PostComment,
): Promise<true> {
  const looked = entries.map(({ obj_id, version }) => ({ obj_id, version }));
  const item_approval_info = JSON.stringify({ item_approval_info: looked });
  const reply = await sendChange<ApprovalReply>(
    "/api/class/bulk_approve_items_v3",
    { ...params, class_id, item_approval_info },
    subject,
  );
  leftLists.forget();
  const versions = reply.updated_item_versions;
  const approved = entries.filter(({ obj_id }) => versions[obj_id]);
  settle(class_id, approved.length, () => {
    for (const { obj_id } of approved) posts.noteApproval(obj_id, versions[obj_id]!.version, shown);
  });
  return true;
}

const single = () => ({ ...launch(), should_sleep: false });

export async function approvePost(post: Post): Promise<boolean> {
  if (!(await isAgreed("items", "approve this item"))) return false;
  const { item_id, version, class_id } = post;
  const send = () =>
    orTellWhose(post, approve(class_id, [{ obj_id: item_id, version }], single(), { item_id }));
  return whileBusy(post, afterBegunComments([item_id], send));
}

async function afterBegunComments(
  itemIds: string[],
  send: () => Promise<boolean | undefined>,
): Promise<boolean> {
  return (await offerToSendBegunComments(itemIds)) && Boolean(await send());
}

/** Where it stays in sight: the reply to an approval doesn't say what one may do with the post now. */
export async function approvePostInSight(post: Post): Promise<boolean> {
  const isApproved = await approvePost(post);
  if (isApproved) await reloadItem(post).catch(() => {});
  return isApproved;
}

/** `item_id` is the post under which it stands. */
export async function approveComment(
  comment: PostComment,
  item_id = comment.item?.item_id,
): Promise<boolean> {
  if (!(await isAgreed("comments", "approve this comment"))) return false;
  const { comment_id, version, item, class_id } = comment;
  const entries = [{ obj_id: comment_id, version }];
  const subject = { item_id, comment_id };
  const request = approve(item?.class_id ?? class_id, entries, single(), subject, comment);
  return Boolean(await orTell(whileBusy(comment, request)));
}

export function isApprovalOfAllConfirmed(entries: readonly ApprovalInfoEntry[]): Promise<boolean> {
  const count = entries.length;
  const forBlog = entries.filter(({ is_for_blog }) => is_for_blog).length;
  const question = t(isOrgAdmin() ? "journalFeed:bulkApproveOrgAdminWarning" : "journalFeed:approvePosts", {
    count,
  });
  return ask({
    message: forBlog
      ? `${question} ${forBlog} ${forBlog === 1 ? "post" : "posts"} will also appear on the class blog.`
      : question,
    ok: t("journalFeed:bulkApproveButton", { count }),
    tone: "SUCCESS",
  });
}

/** What somebody has changed meanwhile goes on waiting. True even if that is everything: the list is out of date then. */
export function approveAll(classId: string, entries: readonly ApprovalInfoEntry[]): Promise<boolean> {
  const ids = entries.map(({ obj_id }) => obj_id);
  return afterBegunComments(ids, () =>
    approve(classId, entries).catch((error: unknown) => {
      void tellError(error);
      return isOutdated(error);
    }),
  );
}

/* Sending back, deleting */

/** Back to its students, who go on working at it. */
export async function sendBackPost(post: Post): Promise<boolean> {
  if (!(await isAgreed("items", "send this item back to the student as a draft"))) return false;
  const { item_id, version, class_id } = post;
  const hasWaited = isWaiting(post);
  const decided = Number(isUndecided(post));
  const request = afterWarning((check_warnings) =>
    changePost(post, "/api/class/send_back_as_draft_item", {
      version,
      has_waited: hasWaited,
      check_warnings,
      ...launch(),
    }),
  );
  const record = await orTellWhose(post, whileBusy(post, request));
  if (!record) return false;
  settle(class_id, decided, () => posts.noteDecision(item_id, record.version));
  return true;
}

export async function deletePost(post: Post): Promise<boolean> {
  if (!(await isDeletionConfirmed("item"))) return false;
  // On the device of a class the service has to know who asks.
  const { personId, currentRole } = accountStore;
  const user_id = currentRole === "student" ? personId : undefined;
  const { item_id, class_id } = post;
  const request = sendChange<object>("/api/item/delete", { item_id, user_id, ...launch() });
  if (!(await orTell(whileBusy(post, request)))) return false;
  // What waits below the post goes with it.
  const answers = post.comments.objects.filter(({ is_approved }) => !is_approved).length;
  settle(class_id, answers + Number(isUndecided(post)), () => posts.noteDecision(item_id));
  return true;
}

/** In the queue, where a post may be unwanted on the blog alone. True once it is deleted. */
export async function deleteFromQueue(post: Post): Promise<boolean> {
  if (!isPublished(post)) return deletePost(post);
  const answer = await choose(
    { message: "Are you sure?", isStacked: true, onEscape: "cancel" },
    {
      delete: { text: "Delete Item From Class", tone: "DANGER" },
      removeFromBlog: { text: "Remove from Blog", tone: "NEUTRAL" },
      cancel: { text: "Cancel", tone: "CANCEL" },
    },
  );
  if (answer === "delete") return deletePost(post);
  if (answer !== "removeFromBlog") return false;
  const isDone = await removeFromBlog(post, { class_id: post.class_id, ...launch() });
  if (isDone && isWaiting(post)) {
    void tell({
      title: "Warning",
      message: "You will still need to approve this item if you want it to show in your student's journal.",
    });
  }
  return false;
}

export async function removeFromBlog(post: Post, fields: object): Promise<boolean> {
  const { item_id, class_id } = post;
  const hasWaited = waitsForBlog(post);
  const record = await orTell(changePost(post, "/api/item/remove_blog", fields));
  if (!record) return false;
  if (hasWaited) settle(class_id, 1, () => posts.noteDecision(item_id, record.version));
  return true;
}

/** `post` is the one under which it stands, when that is on show. */
export async function deleteComment(comment: PostComment, post?: Post): Promise<boolean> {
  if (!(await isDeletionConfirmed("comment"))) return false;
  const { comment_id, is_approved, class_id, item } = comment;
  const params = { item_id: post?.item_id ?? item?.item_id, comment_id, ...launch() };
  const request = sendChange<CommentsReply>("/api/item/delete_comment", params);
  const reply = await orTell(whileBusy(comment, request));
  if (!reply) return false;
  settle(item?.class_id ?? class_id, Number(!is_approved), () => {
    posts.noteDecision(comment_id);
    if (post) posts.updateComments(post, reply);
  });
  return true;
}

/* Standing on top */

interface PinReply {
  pinned_item: ItemRecord;
  /** Only a few posts stand on top. */
  unpinned_items: RecordList<ItemRecord>;
}

export async function pinPost(post: Post): Promise<boolean> {
  const { item_id, class_id } = post;
  const request = afterWarning((check_warnings) => {
    const params = { item_id, class_id, check_warnings };
    return withSpinner("Pinning...", sendChange<PinReply>("/api/item/pin", params));
  });
  const reply = await orTell(request);
  if (!reply) return false;
  posts.update(post, reply.pinned_item);
  for (const record of reply.unpinned_items.objects) posts.take(record);
  return true;
}

export async function unpinPost(post: Post): Promise<boolean> {
  const request = changePost(post, "/api/item/unpin", { class_id: post.class_id });
  return Boolean(await orTell(withSpinner("Unpinning...", request)));
}
