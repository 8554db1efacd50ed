/*
 * Loads one post by its id and shows it, or what stands in for it while it is coming or after it
 * has failed. On a page of its own, a failure takes the whole place; elsewhere it is told through
 * an alert and a placeholder stays.
 */
import { observer } from "mobx-react-lite";
import { tellError } from "../../console/alerts/or_tell";
import { LoadFailure } from "../../console/elements/show";
import { useLoaded } from "../../core/store/use_loaded";
import { Button } from "../../design/core/button";
import { MissingPost } from "../../journal";
import { useBlog } from "../blog";
import { BlogPost } from "./blog_post";
import { loadPost } from "./blog_posts";
import styles from "./loaded_post.module.css";

interface LoadedPostProps {
  itemId: string;
  /** Somebody came by its link, and there is nothing behind it. */
  isPage?: boolean;
  startPageIndex?: number;
  activePayloadIndex?: number;
  onSetContentZoomed?: (isZoomed: boolean) => void;
}

/** A post by itself, once it has come. */
export const LoadedPost = observer(function LoadedPost({ itemId, isPage, ...pages }: LoadedPostProps) {
  const loaded = useLoaded(() => loadPost(itemId), { tell: isPage ? undefined : tellError });
  const { value: item, error, load } = loaded;
  // Checked before the item, so on a page an error wins even over a post that is there. Only a
  // failure that isn't final offers another try.
  if (error && isPage) return error.isGone ? <GonePost /> : <LoadFailure error={error} onTryAgain={load} />;
  if (!item) return <MissingPost hasFailed={error !== undefined} />;
  return (
    <div className={styles.post}>
      <BlogPost {...pages} item={item} isAlone />
    </div>
  );
});

function GonePost() {
  const { router } = useBlog();
  return (
    <div className={styles.gone}>
      <p>This post isn’t on the blog.</p>
      <Button variant="contained" onClick={() => router.goTo("/")}>
        See All Posts
      </Button>
    </div>
  );
}
