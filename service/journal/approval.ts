/*
 * Runs the approval queue of a class, from finding and counting what waits to approving it or
 * sending a post back as a draft. waitingEntries yields bare ids and versions, which presentQueue
 * turns into full records. Versions tie looking to deciding: the client returns the one it has
 * seen, approveEntries updates just the rows that still carry it, and approving or sending back
 * raises it by one. Where that fails, hasBecome picks the message from the present status.
 */
import { APPROVAL_STATUS } from "../../src/core/records/enums";
import type {
  ApprovalInfoEntry,
  ApprovalReply,
  FeedEntry,
  ItemComment,
  ItemRecord,
} from "../../src/core/records/item";
import { ON_BLOG } from "../access/posts";
import type { Database } from "../database/database";
import type { ApiRequest } from "../http/api";
import { gone, overtaken, type ServiceError } from "../http/errors";
import { recordsIn } from "../http/json_values";
import { allow, type PersonSession } from "../rights";
import { managesClass, sharesDevice } from "../people/rights";
import type { Service } from "../service";
import { itemRow, itemRows, managedItem } from "./items";
import { presentComment, readComments } from "./present_comments";
import { presentItem, presentItems } from "./presenters";
import { IS_FOR_BLOG, IS_WAITING, WAITS_FOR_BLOG, type Scope } from "./scopes";
import { ARCHIVED } from "./upload/judge_upload";

interface WaitingEntry extends ApprovalInfoEntry {
  create_date: number;
  /**
   * 0 for a post, 1 for a comment, so that presentQueue knows where to look up obj_id.
   */
  is_comment: number;
  /** 0 or 1. */
  for_blog: number;
}

/** The posts and comments that wait for a teacher. */
export const selectWaiting = ({ condition }: Scope) =>
  `SELECT item_id AS obj_id, version, create_date, 0 AS is_comment, ${IS_FOR_BLOG} AS for_blog, item_id FROM item
     WHERE ${condition} AND ${IS_WAITING}
   UNION ALL
   SELECT item_id, version, create_date, 0, 1, item_id FROM item WHERE ${condition} AND ${WAITS_FOR_BLOG}
   UNION ALL
   SELECT comment_id, item_comment.version, item_comment.create_date, 1, 0, item.item_id
     FROM item_comment CROSS JOIN item USING (item_id)
     WHERE is_approved = 0 AND item_comment.class_id = @classId AND ${condition}`;

/** The newest first. */
export function waitingEntries(db: Database, scope: Scope): WaitingEntry[] {
  // The union takes its column names from its first SELECT, so obj_id covers comment ids too and
  // settles the order of equal dates. scope.values must hold classId, which the branch for
  // comments names itself.
  return db.all<WaitingEntry>(`${selectWaiting(scope)} ORDER BY create_date DESC, obj_id DESC`, scope.values);
}

/** What the badge of the class shows. */
export function countWaiting(db: Database, classId: string): number {
  // These counts mirror the three branches of selectWaiting: a new kind of waiting belongs in
  // both. Two posts, one wish for the blog and three comments show as 6.
  return db.count(
    `SELECT (SELECT count(*) FROM item WHERE class_id = @classId AND is_listed = 1 AND ${IS_WAITING})
       + (SELECT count(*) FROM item WHERE class_id = @classId AND is_listed = 1 AND ${WAITS_FOR_BLOG})
       + (SELECT count(*) FROM item_comment WHERE is_approved = 0 AND class_id = @classId)`,
    { classId },
  );
}

export function presentQueue(service: Service, entries: WaitingEntry[], { viewerOf }: Scope): FeedEntry[] {
  const ids = (isComment: number) =>
    entries.filter((entry) => entry.is_comment === isComment).map(({ obj_id }) => obj_id);
  const items = presentItems(service, itemRows(service.db, ids(0)), viewerOf);
  const comments = findComments(service, ids(1), viewerOf);
  // Walking the entries again keeps their order, whatever order the two batches come in. An entry
  // found in neither is left out.
  return entries.flatMap(({ obj_id }): FeedEntry[] => {
    const item = items.find(({ item_id }) => item_id === obj_id);
    if (item) return [{ type: "item", item }];
    const comment = comments.find(({ comment_id }) => comment_id === obj_id);
    return comment ? [{ type: "comment", comment }] : [];
  });
}

/** Each with the post that it stands under. */
function findComments(service: Service, ids: string[], viewerOf: Scope["viewerOf"]): ItemComment[] {
  const rows = readComments(service, ids);
  const items = itemRows(
    service.db,
    rows.map(({ item_id }) => item_id),
  );
  const posts = new Map(presentItems(service, items, viewerOf).map((item) => [item.item_id, item]));
  return rows.map((row) => {
    // Needs the post of each comment to have been found: otherwise the destructuring throws.
    const { item_id, class_id, main_image_resize_key, people_tags } = posts.get(row.item_id)!;
    return {
      ...presentComment(service, viewerOf(row), row),
      item: { item_id, class_id, main_image_resize_key, people_tags },
    };
  });
}

/** One entry or all of them: what has changed since the teacher looked at it stays in the queue. */
export function approveEntries({ db, parameters, session }: ApiRequest<PersonSession>): ApprovalReply {
  const classId = parameters.text("class_id");
  // Both updates below also demand this class_id, so the id of a post in another class matches no
  // row.
  allow(managesClass(db, session.personId, classId));
  const info = parameters.record("item_approval_info")?.item_approval_info;
  const entries = recordsIn(info) as Partial<ApprovalInfoEntry>[];
  const updated: ApprovalReply["updated_item_versions"] = {};
  const left: (number | undefined)[] = [];
  let hasApproved = false;
  db.transaction(() => {
    for (const { obj_id, version } of entries) {
      const values = { id: String(obj_id), version: Number(version), classId };
      // The second update runs just when the first has touched no row, as an entry doesn't say
      // which kind it is. SQLite computes new values from the old row, so IS_FOR_BLOG still sees
      // the post before its approval. With version 3 sent, a row at 3 becomes 4, while one already
      // at 4 stays as it is.
      const changes =
        db.run(
          `UPDATE item SET approval_status = ${APPROVAL_STATUS.APPROVED}, version = version + 1,
             is_on_blog = iif(${IS_FOR_BLOG}, ${ON_BLOG.yes}, is_on_blog)
           WHERE item_id = @id AND version = @version AND class_id = @classId AND is_listed = 1`,
          values,
        ) ||
        db.run(
          `UPDATE item_comment SET is_approved = 1, version = version + 1
           WHERE comment_id = @id AND version = @version AND class_id = @classId`,
          values,
        );
      if (changes) hasApproved = true;
      // Read after the updates, so that it reflects them too. A comment gives its is_approved
      // here, so 1 has to equal APPROVED.
      const status = statusOf(db, values);
      // A colleague may have approved it: then it is as the teacher wants it.
      if (status === APPROVAL_STATUS.APPROVED) updated[values.id] = { version: values.version + 1 };
      else left.push(status);
    }
  });
  // Throwing after the transaction loses nothing, as no row was changed. If one of three posts is
  // approved and two have moved on, the request succeeds and the reply names just the one.
  if (left.length && !hasApproved) {
    throw entries.length > 1
      ? overtaken("These posts have changed.", "Please look at them again.")
      : hasBecome(left[0]);
  }
  return { updated_item_versions: updated };
}

/** Of a post or a comment: what still waits for the blog isn't approved. Nothing once it is deleted. */
function statusOf(db: Database, values: { id: string; classId: string }): number | undefined {
  // No row leaves undefined, which hasBecome words as gone.
  return db.column<number>(
    `SELECT iif(${WAITS_FOR_BLOG}, ${APPROVAL_STATUS.TO_BE_REVIEWED}, approval_status) FROM item
       WHERE item_id = @id AND class_id = @classId AND is_listed = 1
     UNION ALL SELECT is_approved FROM item_comment WHERE comment_id = @id AND class_id = @classId`,
    values,
  )[0];
}

/** For who decides about what is no longer as they have seen it. */
function hasBecome(status: number | undefined, hasWaited = false): ServiceError {
  if (status === undefined) return gone("This no longer exists.");
  if (status === APPROVAL_STATUS.DRAFT) return overtaken("This is a draft now.");
  if (status === APPROVAL_STATUS.APPROVED && hasWaited) return overtaken("This has already been approved.");
  return overtaken("This has changed.", "Please look at it again.");
}

/**
 * Three gates come before the write: the version, if the client sends one, then the permission,
 * then warnings that the teacher can pass by asking again with check_warnings off.
 */
export function sendBack(request: ApiRequest<PersonSession>): { item: ItemRecord } {
  const { service, db, parameters } = request;
  const { item, viewer, permissions } = managedItem(request);
  if ((parameters.number("version") ?? item.version) !== item.version) {
    throw hasBecome(item.approval_status, parameters.flag("has_waited"));
  }
  if (!permissions.can_send_back) {
    if (viewer.classRow?.archive_date) throw overtaken(ARCHIVED, "Nobody could go on with a draft.");
    throw overtaken("This post is for the whole class.", "As a draft, every student could change it.");
  }
  // Its students would look for it in vain.
  const unseen = item.is_private
    ? "This post is in the Private (Teacher Only) folder, so no student will find it."
    : sharesDevice(db, item.class_id) &&
      "The students of this class share a device, where drafts aren't visible. Only teachers will see this post.";
  // Whoever decides about the blog alone may not know that it is in the journal already.
  const waitsForBlog =
    item.approval_status === APPROVAL_STATUS.APPROVED && item.is_on_blog === ON_BLOG.wished;
  // An approved post whose blog wish is still open is in the journal alone, so the loss to name is
  // the families'. With is_on_blog at 0 this yields 0, which the filter drops.
  const loss = waitsForBlog
    ? "Families won't see this post until it is finished."
    : item.is_on_blog && "This post will also be removed from the class blog.";
  const warnings = [unseen, loss].filter(Boolean);
  if (warnings.length && (parameters.optionalFlag("check_warnings") ?? true)) {
    throw overtaken("Send Back as Draft?", warnings.join(" "), {
      is_warning: true,
      error_alert_button: { title: "Send Back", action: "continue" },
    });
  }
  // The raised version makes an approval that still carries the old one miss this draft.
  db.run(
    `UPDATE item SET approval_status = ${APPROVAL_STATUS.DRAFT}, is_on_blog = 0, is_pinned = 0, version = version + 1
     WHERE item_id = @itemId`,
    { itemId: item.item_id },
  );
  // Read again, since item still holds the old status and version.
  return { item: presentItem(service, itemRow(db, item.item_id)!, viewer, {}) };
}
