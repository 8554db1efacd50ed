import { observer } from "mobx-react-lite";
import { useCallback, type ReactNode } from "react";
import type { PagedList } from "../../console/data/paged_list";
import type { FeedActions, FeedCardPlace } from "../card/feed_card_place";
import { FeedComment } from "../card/feed_comment";
import { FeedItem } from "../card/feed_item";
import type { PostEntry } from "../records/posts";
import { PostList } from "./post_list";

interface FeedPostsProps extends Pick<FeedCardPlace, "feedType" | "filter"> {
  list: PagedList<PostEntry>;
  /** Always the same object, or every card is drawn again. */
  actions: FeedActions;
  /** In place of a list without posts. */
  empty: ReactNode;
  distance?: number;
  startId?: string | null;
}

/** The posts of a feed as cards, and the comments that wait among them. */
export const FeedPosts = observer(function FeedPosts(props: FeedPostsProps) {
  const { list, actions, empty, feedType, filter, ...scrolling } = props;
  const renderEntry = useCallback(
    (entry: PostEntry) =>
      entry.type === "item" ? (
        <FeedItem {...actions} {...{ feedType, filter }} item={entry.item} />
      ) : (
        <FeedComment comment={entry.comment} />
      ),
    [actions, feedType, filter],
  );
  return list.isEmpty ? empty : <PostList {...scrolling} {...{ list, renderEntry }} />;
});
