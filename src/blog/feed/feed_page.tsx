import { observer } from "mobx-react-lite";
import { Suspense, useEffect, useState } from "react";
import { TryAgain } from "../../console/elements/try_again";
import { lazyComponent } from "../../core/utils/load_on_demand";
import { CircularProgress } from "../../design/core/circular_progress";
import { Link } from "../../design/core/link";
import { BREAKPOINTS } from "../../design/theme/theme";
import { useMediaQuery } from "../../design/theme/use_media_query";
import { ScreenreaderHeader } from "../../design/text/screenreader_header";
import { PagedList, PlaceInList, useLoadWhileScrolling, type Post } from "../../journal";
import { useBlog } from "../blog";
import { BlogPost } from "../post/blog_post";
import { askForPosts, type PostFilter } from "../post/blog_posts";
import { filterOf } from "./blog_filter";
import { FilterBanner } from "./filter_banner";
import styles from "./feed_page.module.css";

/** Phones have no room for it. */
const SideColumn = lazyComponent(() => import("./side_column"));

/** The posts of the blog, the newest first. */
export const FeedPage = observer(function FeedPage() {
  const filter = filterOf(useBlog().route);
  const hasRoom = useMediaQuery(`(min-width: ${BREAKPOINTS.md}px)`);
  return (
    <div className={styles.page}>
      <main className={styles.feed}>
        <ScreenreaderHeader text="Blog Feed" />
        <FilterBanner />
        <Posts key={JSON.stringify(filter)} filter={filter} />
      </main>
      {hasRoom && (
        <Suspense fallback={<div className={styles.side} />}>
          <SideColumn />
        </Suspense>
      )}
    </div>
  );
});

/** Windows before the end of the posts at which the next ones are asked for. */
const DISTANCE = 2;

/** Another filter makes another list: what was on its way for the last one reaches nobody. */
const Posts = observer(function Posts({ filter }: { filter: PostFilter }) {
  const { subdomain } = useBlog();
  const [list] = useState(
    () =>
      new PagedList<Post>({
        idOf: ({ item_id }) => item_id,
        isListed: () => true,
        request: (startKey, signal) => askForPosts(subdomain, filter, startKey, signal),
      }),
  );
  useEffect(() => {
    list.loadMoreItems();
    return () => list.stop();
  }, [list]);
  useLoadWhileScrolling(list, DISTANCE);
  if (list.isEmpty) {
    return (
      <div className={styles.nothing}>
        <p>Nothing has been posted to the blog yet.</p>
        <p>
          Posts can be published to the blog via the{" "}
          <Link href={window.location.origin} target="_blank">
            Kivora Learner app or website
          </Link>
        </p>
      </div>
    );
  }
  return (
    <>
      {/* A visitor reads a few pages: the browser itself spares what is out of sight. */}
      {list.items.map((item, index) => (
        <div key={item.item_id} className={styles.post}>
          <PlaceInList id={item.item_id} isFirst={!index} render={() => <BlogPost item={item} />} />
        </div>
      ))}
      {list.isLoading && <CircularProgress debugMessage="blog-feed" className={styles.waiting} />}
      {list.hasFailed && !list.isLoading && <TryAgain onClick={list.loadMoreItems} />}
    </>
  );
});
