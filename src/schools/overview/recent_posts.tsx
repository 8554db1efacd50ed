/*
 * Shows one post at a time from a list, with arrows that wrap around at both ends. The list is
 * kept as state, so a post deleted through `FeedItem` disappears here without loading the week
 * again.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { IconButton } from "../../design/core/icon_button";
import { Link } from "../../design/core/link";
import { Left } from "../../design/icons/left";
import { Right } from "../../design/icons/right";
import type { ItemRecord } from "../../core/records/item";
import { deletePost, FeedItem, posts, type Post } from "../../journal";
import { EmptyState } from "../../console/elements/empty_state";
import styles from "./overview.module.css";

/** The newest posts of a school, one at a time. */
export const RecentPosts = observer(function RecentPosts({ records }: { records: readonly ItemRecord[] }) {
  // Taken over on the first render only; later `records` don't replace the list.
  const [recent, setRecent] = useState(() => records.map((record) => posts.take(record)));
  const [place, setPlace] = useState(0);
  const post = recent[place];
  if (!post) {
    return (
      <>
        <h3>Recently Added</h3>
        <EmptyState>{null}</EmptyState>
      </>
    );
  }
  // Adding the length keeps the remainder from going negative: from place 0 of 5, one step back
  // gives 4.
  const go = (steps: number) => setPlace((place + steps + recent.length) % recent.length);
  const remove = async (item: Post) => {
    if (!(await deletePost(item))) return;
    const left = recent.filter((other) => other !== item);
    setRecent(left);
    // The next post moves into the freed place. Removing the last of three leaves place 2 outside
    // the remaining two, so it goes back to 0.
    setPlace((current) => (current < left.length ? current : 0));
  };
  return (
    <section className={styles.recent} aria-label="Recently Added Posts">
      <header>
        <IconButton aria-label="Previous Post" disabled={recent.length < 2} onClick={() => go(-1)}>
          <Left />
        </IconButton>
        <div>
          <h3>Recently Added Posts</h3>
          From: <Link href={`#/class/${encodeURIComponent(post.class_id ?? "")}`}>{post.class_name}</Link>
        </div>
        <IconButton aria-label="Next Post" disabled={recent.length < 2} onClick={() => go(1)}>
          <Right />
        </IconButton>
      </header>
      <FeedItem key={post.item_id} item={post} deleteItemFn={remove} />
    </section>
  );
});
