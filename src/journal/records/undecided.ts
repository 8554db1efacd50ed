import { FEED_TYPES } from "../../console/constants/states";
import { APPROVAL_STATUS } from "../../core/records/enums";
import type { ApprovalInfoEntry, ItemRecord } from "../../core/records/item";
import { isPublished } from "./is_published";
import { isWaiting, type PostEntry } from "./posts";

/** Whether a teacher has still to decide about it, if only for the blog. */
export function waits(entry: PostEntry): boolean {
  return entry.type === "item" ? isUndecided(entry.item) : !entry.comment.is_approved;
}

export function isUndecided(post: ItemState): boolean {
  return isWaiting(post) || waitsForBlog(post);
}

/** Approved for the journal, but not yet for the blog, where a student wants it. */
export function waitsForBlog(post: ItemState): boolean {
  const isApproved = post.approval_status === APPROVAL_STATUS.APPROVED;
  return isApproved && Boolean(post.waits_for_blog) && isPublished(post);
}

/** Whether teachers are asked there. What waits for the blog alone is an ordinary post outside their queue. */
export function asksForDecision(post: ItemState, feedType?: string): boolean {
  return feedType === FEED_TYPES.unapproved ? isUndecided(post) : isWaiting(post);
}

/** For its approval, in the version that somebody has seen. */
export function approvalEntry(post: ItemState): ApprovalInfoEntry {
  return { obj_id: post.item_id, version: post.version, is_for_blog: isPublished(post) };
}

type ItemState = Omit<ItemRecord, "comments" | "pages">;
