import { observer } from "mobx-react-lite";
import { useDeferredValue, useLayoutEffect } from "react";
import { ListEnd } from "../../console/elements/list_end";
import { lazyComponent } from "../../core/utils/load_on_demand";
import { Link } from "../../design/core/link";
import { LatePart } from "../../design/dialogs/late_part";
import { BREAKPOINTS, useMediaQuery } from "../../design/theme/use_media_query";
import { ScreenreaderHeader } from "../../design/text/screenreader_header";
import { PlaceInList, useLoadWhileScrolling, type Post } from "../../journal";
import type { Place } from "../../console/data/left_lists";
import { type PagedList } from "../../console/data/paged_list";
import { useBlog } from "../blog";
import { BlogPost } from "../post/blog_post";
import { FilterBanner } from "./filter_banner";
import styles from "./feed_page.module.css";

/** Phones have no room for it. */
const SideColumn = lazyComponent(() => import("./side_column"));

/** The posts of the blog, the newest first. */
export const FeedPage = observer(function FeedPage() {
  const { posts } = useBlog();
  const hasRoom = useMediaQuery(`(min-width: ${BREAKPOINTS.md}px)`);
  // They are drawn before the script of the side column is asked for.
  const arePostsThere = useDeferredValue(!posts?.isLoading, false);
  return (
    <div className={styles.page}>
      <main className={styles.feed}>
        <ScreenreaderHeader text="Blog Feed" />
        <FilterBanner />
        {posts && <Posts list={posts} />}
      </main>
      {hasRoom && (
        <LatePart
          name="blogSideColumn"
          isNeeded={arePostsThere}
          isSilent
          fallback={<div className={styles.side} />}
        >
          <SideColumn />
        </LatePart>
      )}
    </div>
  );
});

/** Windows before the end of the posts at which the next ones are asked for. */
const DISTANCE = 2;

const Posts = observer(function Posts({ list }: { list: PagedList<Post> }) {
  useLoadWhileScrolling(list, DISTANCE);
  useLayoutEffect(() => {
    if (list.start) window.scrollTo(0, list.start.scroll.scrollTop);
    list.readPlace = readPlace;
  }, [list]);
  const { route } = useBlog();
  const { heights, scroll } = list.start ?? {};
  if (list.isEmpty) {
    // There may be others on another day, or by another child.
    return route.path !== "/" ? (
      <p className={styles.nothing}>No posts here.</p>
    ) : (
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
        <div
          key={item.item_id}
          className={styles.post}
          style={{ containIntrinsicBlockSize: intrinsicSize(heights?.get(item.item_id)) }}
        >
          <PlaceInList
            id={item.item_id}
            heights={heights}
            // Further down nobody waits for it, and its card changes its height while it is drawn.
            isFirst={!index && !scroll?.scrollTop}
            render={() => <BlogPost item={item} />}
          />
        </div>
      ))}
      <ListEnd list={list} />
    </>
  );
});

/** Of a post that was drawn before, until it is drawn again. */
const intrinsicSize = (height?: number) => height && `auto ${height}px`;

function readPlace(): Place {
  const posts = [...document.querySelectorAll<HTMLElement>(`.${styles.post}`)];
  return {
    scroll: { scrollTop: window.scrollY, ranges: [] },
    heights: new Map(posts.map((post) => [post.firstElementChild!.id, post.offsetHeight])),
  };
}
