import { runInAction } from "mobx";
import type { CommentsReply, ItemComment } from "../../core/records/item";
import type { Post } from "../../journal";

/** What has been written on this page and waits for a teacher. The service shows it to nobody meanwhile. */
const written = new Map<string, ItemComment[]>();

/** The comments on a post as its readers see them, with those of whoever sits here. */
export function withWritten<Commented extends CommentsReply>(itemId: string, post: Commented): Commented {
  const { comments, num_comments } = post;
  const known = new Set(comments.objects.map(({ comment_id }) => comment_id));
  const missing = (written.get(itemId) ?? []).filter(({ comment_id }) => !known.has(comment_id));
  if (!missing.length) return post;
  const objects = [...comments.objects, ...missing].toSorted(
    (one, other) => one.create_date - other.create_date,
  );
  return { ...post, comments: { objects }, num_comments: num_comments + missing.length };
}

/** The reply to a new comment holds that, too, which the writer would write again if it weren't there. */
export function takeReply(post: Post, reply: CommentsReply): void {
  const { item_id } = post;
  const { comments, num_comments } = withWritten(item_id, reply);
  written.set(
    item_id,
    comments.objects.filter((comment) => !comment.is_approved),
  );
  runInAction(() => Object.assign(post, { comments, num_comments }));
}
