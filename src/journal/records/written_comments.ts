import type { CommentsReply, ItemComment } from "../../core/records/item";

/**
 * What was written on this page and waits for a teacher. On blogs and on the devices that a class shares the service shows
 * it to nobody meanwhile, and the writer would write it again if it weren't there.
 */
export class WrittenComments {
  readonly #waiting = new Map<string, ItemComment[]>();

  /** The comments on a post as its readers see them, with those of whoever sits here. */
  addTo<Commented extends CommentsReply>(itemId: string, post: Commented): Commented {
    const own = this.#waiting.get(itemId);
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
  take(itemId: string, reply: CommentsReply): CommentsReply {
    const all = this.addTo(itemId, reply);
    const waiting = all.comments.objects.filter((comment) => !comment.is_approved);
    this.#waiting.set(itemId, waiting);
    return all;
  }

  clear(): void {
    this.#waiting.clear();
  }
}
