import type { PagedList } from "../../console/data/paged_list";
import type { FeedActions } from "../card/feed_card_place";
import { deletePost, pinPost, unpinPost } from "../records/moderation";
import type { PostEntry } from "../records/posts";

/** What a feed does with its posts. Each post says what the person may do with it. */
export function feedActions(list: PagedList<PostEntry>): FeedActions {
  return {
    deleteItemFn: deletePost,
    removeFromFeedFn: ({ item_id }) => list.remove(item_id),
    // It goes to the top of its feed. Others may have to make room for it there.
    async pinItemFn(post) {
      if (!(await pinPost(post))) return;
      list.reorder(pinnedFirst);
      window.scrollTo({ top: 0 });
    },
    async unpinItemFn(post) {
      if (await unpinPost(post)) list.reorder(pinnedFirst);
    },
  };
}

/** Within both groups the newest comes first. */
function pinnedFirst(entries: readonly PostEntry[]): readonly PostEntry[] {
  const dateOf = (entry: PostEntry) => (entry.type === "item" ? entry.item : entry.comment).create_date;
  const isPinned = (entry: PostEntry) => Number(entry.type === "item" && Boolean(entry.item.is_pinned));
  return [...entries].sort((a, b) => isPinned(b) - isPinned(a) || dateOf(b) - dateOf(a));
}
