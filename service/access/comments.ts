import type { ItemComment } from "../../src/core/records/item";
import { overtaken } from "../http/errors";
import type { Viewer } from "./posts";

/** Who may comment on a post, who reads it, and when it waits for a teacher. Every comment comes past these rules. */

export interface JudgedComment {
  author_id: string | null;
  audio: string | null;
  is_approved: number;
  is_blog_comment: number;
  /** It names a child who isn't in the class any more. */
  is_by_former_student?: number;
}

/**
 * Why somebody who sees a post can't comment on it; nothing when they can. Pages hide their forms by this, and whoever has one
 * open still reads it above their words.
 */
export function whyNotComment(viewer: Viewer): string | undefined {
  const { relation, settings, classRow, blogPermissions } = viewer;
  const isOpenOnBlog = blogPermissions?.can_comment ?? true;
  if (relation === "manager" && isOpenOnBlog) return undefined;
  if (classRow?.archive_date) return "This class has been archived.";
  const isOpen =
    (relation === "family" && settings.comments_enabled) ||
    (relation === "student" && settings.student_comments_enabled) ||
    (relation === "public" && blogPermissions);
  return isOpen && isOpenOnBlog ? undefined : "Comments are switched off here.";
}

export function checkMayComment(viewer: Viewer): void {
  const reason = whyNotComment(viewer);
  if (reason) throw overtaken(reason);
}

/** Whether a comment of theirs is seen by others at once. On a blog these are strangers. */
export function isTrustedToComment({ relation, settings }: Viewer, isOnBlog = false): boolean {
  if (isOnBlog) return relation === "manager";
  if (relation === "student") return !settings.student_comments_require_approval;
  return relation !== "family" || !settings.comments_require_approval;
}

/**
 * Before a teacher has approved it, a comment is seen by teachers and its author. What people say to a post in the journal
 * isn't meant for everybody who reads the blog, who isn't told of children who have left the class either.
 */
export function seesComment(viewer: Viewer, comment: JudgedComment): boolean {
  if (viewer.relation === "visitor") return false;
  if (viewer.relation === "public" && (!comment.is_blog_comment || comment.is_by_former_student))
    return false;
  return Boolean(comment.is_approved) || viewer.relation === "manager" || isAuthor(viewer, comment);
}

export function commentPermissions(viewer: Viewer, comment: JudgedComment): ItemComment["permissions"] {
  const isManager = viewer.relation === "manager";
  const isTheirs = isAuthor(viewer, comment);
  return {
    can_delete_comment: isManager || isTheirs,
    can_approve_comment: isManager && !comment.is_approved,
    // New words are as good as a new comment.
    can_edit_comment: isTheirs && !comment.audio && !whyNotComment(viewer),
    can_translate_text: viewer.relation !== "visitor" && viewer.relation !== "student",
  };
}

function isAuthor({ isKnown, personId }: Viewer, { author_id }: JudgedComment): boolean {
  return isKnown && author_id === personId;
}
