/*
 * Draws the posts of a family feed and reports a post as seen once it has come far enough into the
 * window. Each post is wrapped in Seen, whose observer calls see on the controller, and that
 * passes the id on to the batcher. Pulling down refreshes the feed, also while it is empty.
 */
import { observer } from "mobx-react-lite";
import { useCallback, useEffect, useRef, type ReactNode } from "react";
import { FEED_TYPES } from "../../../console/constants/states";
import { PullToRefresh } from "../../../console/elements/pull_to_refresh";
import { FeedItem } from "../../card/feed_item";
import type { PostEntry } from "../../records/posts";
import { t } from "../../../strings";
import { EmptyState } from "../../../console/elements/empty_state";
import styles from "../feed_screen.module.css";
import { PostList } from "../post_list";
import type { FamilyFeed } from "./family_feed";

interface FamilyPostsProps {
  controller: FamilyFeed;
  /** There is nothing to see, until somebody pulls it down perhaps. */
  isEmpty: boolean;
}

/** The list of either family feed. */
export const FamilyPosts = observer(function FamilyPosts({ controller, isEmpty }: FamilyPostsProps) {
  const { actions, see, list } = controller;
  // Both dependencies are fields set once per controller, so PostList gets the same function on
  // each redraw. Entries other than posts draw nothing here.
  const renderEntry = useCallback(
    (entry: PostEntry) =>
      entry.type === "item" ? (
        <Seen onSeen={() => see(entry.item.item_id)}>
          <FeedItem {...actions} item={entry.item} feedType={FEED_TYPES.family} />
        </Seen>
      ) : null,
    [actions, see],
  );
  return (
    <PullToRefresh onRefresh={controller.refreshEntireFeed}>
      {isEmpty ? <NoPosts /> : <PostList list={list} renderEntry={renderEntry} />}
    </PullToRefresh>
  );
});

function NoPosts() {
  return (
    <EmptyState>
      <p>{t("families:empty")}</p>
      <p className={styles.detail}>{t("families:emptyDetail")}</p>
    </EmptyState>
  );
}

/** Far enough up in the window that somebody looks at it, in pixels from below. */
const LOOKED_AT = 300;

function Seen({ onSeen, children }: { onSeen: () => void; children: ReactNode }) {
  const post = useRef<HTMLDivElement>(null);
  // Keeps the first onSeen, as the effect below runs once and would not notice a later one.
  const tell = useRef(onSeen);
  useEffect(() => {
    // The margin cuts a strip off the bottom of the window: at a height of 800 pixels, a post
    // counts once its top is above 500.
    const observer = new IntersectionObserver(
      ([entry]) => {
        if (!entry?.isIntersecting) return;
        observer.disconnect();
        tell.current();
      },
      { rootMargin: `0px 0px -${LOOKED_AT}px` },
    );
    observer.observe(post.current!);
    return () => observer.disconnect();
  }, []);
  return <div ref={post}>{children}</div>;
}
