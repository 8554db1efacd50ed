import { runInAction } from "mobx";
import { accountService } from "../../console/account/account_service";
import { alertService } from "../../console/alerts/alert_service";
import { ClassDataManagerEvents } from "../../console/data/class_data_manager";
import { notificationService } from "../../console/navigation/notification_service";
import type { ServerRequest } from "../../console/requests/server_request";
import { serverService } from "../../console/requests/server_service";
import { router } from "../../console/router/console_router";
import { utilService } from "../../console/utils/util_service";
import { callbacksService } from "../../core/callbacks/callbacks_service";
import type { RecordList } from "../../core/records/account";
import { APPROVAL_STATUS } from "../../core/records/enums";
import type { ErrorDict } from "../../core/records/errors";
import type { ApprovalInfoEntry, ApprovalReply, ItemRecord } from "../../core/records/item";
import { t } from "../../strings";
import { changePost, orTell } from "./change_post";
import { updateSummary, type HeldComment, type HeldItem } from "./held_item";

// What teachers and administrators decide about posts and comments. Each step asks first where it must, tells of a
// failure itself, and brings the record and the class's badge up to date. It resolves to the reply, or to null when
// nothing has changed.

const isOrgAdmin = () => accountService.currentRole === "org_admin";

/** Administrators of a school are reminded that the class has a teacher. */
function usuallyTeachers(things: string, question: string): string {
  return `Usually teachers like to manage the ${things} for their class. Are you sure you want to ${question}?`;
}

function isAgreed(things: string, question: string): Promise<boolean> {
  if (!isOrgAdmin()) return Promise.resolve(true);
  return new Promise((answer) => {
    const message = usuallyTeachers(things, question);
    alertService.openAlertModal(
      null,
      message,
      true,
      () => answer(true),
      () => answer(false),
    );
  });
}

export function isDeletionConfirmed(thing: "item" | "comment"): Promise<boolean> {
  const [title, loss] =
    thing === "item"
      ? ["Permanently Delete Post from Class?", "Deleted work cannot be recovered."]
      : ["Permanently Delete Comment from Class?", "Deleted comments cannot be recovered."];
  const message = isOrgAdmin() ? `${usuallyTeachers(`${thing}s`, `delete this ${thing}`)} ${loss}` : loss;
  return new Promise((answer) => {
    alertService.openColorMessageModal(
      title,
      message,
      "Delete",
      "DANGER",
      () => answer(true),
      () => answer(false),
    );
  });
}

/** The number on the class's badge. A reply of the service sets it right again. */
export function lowerWaitingCount(classId: string | undefined, by = 1): void {
  if (!classId) return;
  const { unapprovedItemCount } = notificationService.getClassBadgeCounts(classId);
  notificationService.updateUnapprovedItemBadgeCount(classId, Math.max(0, unapprovedItemCount - by));
}

/** A comment was approved or deleted, wherever that was. Its id comes with it. */
export const COMMENT_DECIDED = "commentDecided";

/** The list of students says how many posts each of them has, here and in the queue. */
function countPostsAgain(): void {
  callbacksService.notify(ClassDataManagerEvents.ITEM_COUNT_UPDATED);
}

function approvalParams(classId: string | undefined, entries: readonly ApprovalInfoEntry[]) {
  return { class_id: classId, item_approval_info: JSON.stringify({ item_approval_info: entries }) };
}

const launch = () => ({ lti_launch_id: router.current?.params.lti_launch_id });

const BULK_APPROVE = "/api/class/bulk_approve_items_v3";

async function approve(
  record: HeldItem | HeldComment,
  obj_id: string,
  classId: string | undefined,
): Promise<ApprovalReply | null> {
  const params = approvalParams(classId, [{ obj_id, version: record.version }]);
  const request = { ...params, ...launch(), should_sleep: false };
  const reply = await orTell(changePost<ApprovalReply>(BULK_APPROVE, request, record));
  if (reply) lowerWaitingCount(classId);
  return reply;
}

export async function approveSingleItemAsync(item: HeldItem): Promise<ApprovalReply | null> {
  if (!(await isAgreed("items", "approve this item"))) return null;
  const reply = await approve(item, item.item_id, item.class_id);
  if (reply) {
    const version = reply.updated_item_versions[item.item_id]?.version ?? item.version;
    runInAction(() => Object.assign(item, { version, approval_status: APPROVAL_STATUS.APPROVED }));
    countPostsAgain();
  }
  return reply;
}

/** `item` is the post under which it stands. */
export async function approveComment(
  comment: HeldComment,
  item?: Pick<HeldItem, "item_id" | "version">,
): Promise<ApprovalReply | null> {
  if (!(await isAgreed("comments", "approve this comment"))) return null;
  const reply = await approve(comment, comment.comment_id, comment.item?.class_id ?? comment.class_id);
  if (reply) {
    runInAction(() => {
      comment.is_approved = true;
      const newVersion = item && reply.updated_item_versions[item.item_id]?.version;
      if (newVersion) item.version = newVersion;
    });
    callbacksService.notify(COMMENT_DECIDED, comment.comment_id);
  }
  return reply;
}

/** Everything in the list, after a question. Answers the running request, or nothing when somebody thought better. */
export async function bulkApproveItems(
  classId: string,
  entries: readonly ApprovalInfoEntry[],
  onSuccess: (reply: ApprovalReply) => void,
  onFailure: (error: ErrorDict) => void,
): Promise<ServerRequest<ApprovalReply> | null> {
  const count = entries.length;
  const isConfirmed = await new Promise<boolean>((answer) => {
    alertService.openColorMessageModal(
      null,
      t(isOrgAdmin() ? "journalFeed:bulkApproveOrgAdminWarning" : "journalFeed:approvePosts", { count }),
      t("journalFeed:bulkApproveButton", { count }),
      "SUCCESS",
      () => answer(true),
      () => answer(false),
    );
  });
  if (!isConfirmed) return null;
  return serverService.makePostRequest<ApprovalReply>(
    BULK_APPROVE,
    approvalParams(classId, entries),
    (reply) => {
      lowerWaitingCount(classId, Object.keys(reply.updated_item_versions).length);
      countPostsAgain();
      onSuccess(reply);
    },
    onFailure,
  );
}

/** Back to its students, who go on working at it. */
export async function sendBackSingleItemAsDraft(item: HeldItem): Promise<object | null> {
  if (!(await isAgreed("items", "send this item back to the student as a draft"))) return null;
  const { item_id } = item;
  const reply = await orTell(
    withWarning((check_warnings) =>
      changePost<{ item: ItemRecord }>(
        "/api/class/send_back_as_draft_item",
        { item_id, check_warnings, ...launch() },
        item,
      ),
    ),
  );
  if (!reply) return null;
  if (isWaiting(item)) lowerWaitingCount(item.class_id);
  // Drafts stand neither on top nor on the blog.
  updateSummary(item, reply.item);
  countPostsAgain();
  return reply;
}

export async function deleteSingleItemAsync(item: HeldItem): Promise<object | null> {
  if (!(await isDeletionConfirmed("item"))) return null;
  // On the device of a class the service has to know who asks.
  const { personId, currentRole } = accountService;
  const user_id = currentRole === "student" ? personId : undefined;
  const { item_id } = item;
  const reply = await orTell(changePost<object>("/api/item/delete", { item_id, user_id, ...launch() }, item));
  if (!reply) return null;
  // What waits below the post goes with it.
  const answers = item.comments.objects.filter(({ is_approved }) => !is_approved).length;
  lowerWaitingCount(item.class_id, answers + Number(isWaiting(item)));
  countPostsAgain();
  return reply;
}

interface PinReply {
  pinned_item: ItemRecord;
  /** Only a few posts stand on top. */
  unpinned_items: RecordList<ItemRecord>;
}

/** The caller passes the others in the reply on to the posts that it holds. */
export async function pinItem(item: HeldItem): Promise<PinReply | null> {
  const { item_id, class_id } = item;
  const reply = await orTell(
    withWarning((check_warnings) =>
      withSpinner("Pinning...", changePost<PinReply>("/api/item/pin", { item_id, class_id, check_warnings })),
    ),
  );
  if (reply) updateSummary(item, reply.pinned_item);
  return reply;
}

export async function unpinItem(item: HeldItem): Promise<{ item: ItemRecord } | null> {
  const { item_id, class_id } = item;
  const reply = await orTell(
    withSpinner("Unpinning...", changePost<{ item: ItemRecord }>("/api/item/unpin", { item_id, class_id })),
  );
  if (reply) updateSummary(item, reply.item);
  return reply;
}

export function isWaiting({ approval_status }: Pick<ItemRecord, "approval_status">): boolean {
  return approval_status === APPROVAL_STATUS.TO_BE_REVIEWED;
}

async function withSpinner<Reply>(message: string, work: Promise<Reply>): Promise<Reply> {
  const spinner = alertService.openSpinnerModal(message);
  try {
    return await work;
  } finally {
    spinner.close(undefined);
  }
}

/** The service may warn first. Whoever continues has the same sent again, which then passes. */
async function withWarning<Reply>(send: (checkWarnings: boolean) => Promise<Reply>): Promise<Reply | null> {
  try {
    return await send(true);
  } catch (error) {
    if (!(error as ErrorDict).is_warning) throw error;
    return (await utilService.handleRequestWarning(error as ErrorDict)) ? send(false) : null;
  }
}
