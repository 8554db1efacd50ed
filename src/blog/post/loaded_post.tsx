import { observer } from "mobx-react-lite";
import { andTell } from "../../console/alerts/or_tell";
import { useLoaded } from "../../core/store/use_loaded";
import { CircularProgress } from "../../design/core/circular_progress";
import { BlogPost } from "./blog_post";
import { loadPost } from "./blog_posts";
import styles from "./loaded_post.module.css";

interface LoadedPostProps {
  itemId: string;
  startPageIndex?: number;
  activePayloadIndex?: number;
  onSetContentZoomed?: (isZoomed: boolean) => void;
}

/** A post by itself, once it has come. */
export const LoadedPost = observer(function LoadedPost({ itemId, ...pages }: LoadedPostProps) {
  const loaded = useLoaded(() => andTell(loadPost(itemId)));
  const { value: item, error } = loaded;
  if (error) {
    return (
      <p className={styles.failure}>The item could not be loaded. Please close the window and try again.</p>
    );
  }
  if (!item) return <CircularProgress size={56} className={styles.waiting} />;
  return (
    <div className={styles.post}>
      <BlogPost {...pages} item={item} isAlone />
    </div>
  );
});
