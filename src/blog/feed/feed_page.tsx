import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { Link } from "../../design/core/link";
import { BREAKPOINTS } from "../../design/theme/theme";
import { useMediaQuery } from "../../design/theme/use_media_query";
import { ScreenreaderHeader } from "../../design/text/screenreader_header";
import { PagedList, PostList, type Post } from "../../journal";
import { useBlog } from "../blog";
import { BlogPost } from "../post/blog_post";
import { askForPosts, type PostFilter } from "../post/blog_posts";
import { filterOf } from "./blog_filter";
import { FilterBanner } from "./filter_banner";
import { SideColumn } from "./side_column";
import styles from "./feed_page.module.css";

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
      {hasRoom && <SideColumn />}
    </div>
  );
});

const idOf = (post: Post) => post.item_id;
const drawPost = (post: Post) => <BlogPost item={post} />;

/** Another filter makes another list: what was on its way for the last one reaches nobody. */
const Posts = observer(function Posts({ filter }: { filter: PostFilter }) {
  const { subdomain } = useBlog();
  const [list] = useState(
    () =>
      new PagedList<Post>({
        idOf,
        isListed: () => true,
        request: (startKey, signal) => askForPosts(subdomain, filter, startKey, signal),
      }),
  );
  useEffect(() => {
    list.loadMoreItems();
    return () => list.stop();
  }, [list]);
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
  return <PostList list={list} idOf={idOf} renderEntry={drawPost} spinnerName="blog" />;
});
