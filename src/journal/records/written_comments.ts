import type { CommentsReply, ItemComment } from "../../core/records/item";
import { clearWithUser } from "../../core/store/user_data";

/**
 * What was written on this page and waits for a teacher, by post. On blogs and on the devices that a class shares the
 * service shows it to nobody meanwhile, and the writer would write it again if it weren't there.
 */
const written = new Map<string, ItemComment[]>();

clearWithUser({ clearUserData: () => written.clear() });

/** The comments on a post as its readers see them, with those of whoever sits here. */
export function withWritten<Commented extends CommentsReply>(itemId: string, post: Commented): Commented {
  const own = written.get(itemId);
  if (!own) return post;
  const { comments, num_comments } = post;
  const known = new Set(comments.objects.map(({ comment_id }) => comment_id));
  const missing = own.filter(({ comment_id }) => !known.has(comment_id));
  const objects = [...comments.objects, ...missing].toSorted(
    (one, other) => one.create_date - other.create_date,
  );
  return { ...post, comments: { objects }, num_comments: num_comments + missing.length };
}

/** The reply to a new comment holds that, too. Answers all that readers here see. */
export function noteWritten(itemId: string, reply: CommentsReply): CommentsReply {
  const all = withWritten(itemId, reply);
  const waiting = all.comments.objects.filter((comment) => !comment.is_approved);
  written.set(itemId, waiting);
  return all;
}
