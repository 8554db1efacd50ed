import { observer } from "mobx-react-lite";
import { andTell } from "../../console/alerts/or_tell";
import { useLoaded } from "../../core/store/use_loaded";
import { MissingPost } from "../../journal";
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
  const { value: item, error } = useLoaded(() => andTell(loadPost(itemId)));
  if (!item) return <MissingPost hasFailed={error !== undefined} />;
  return (
    <div className={styles.post}>
      <BlogPost {...pages} item={item} isAlone />
    </div>
  );
});
