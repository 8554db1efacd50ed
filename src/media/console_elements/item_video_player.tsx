import type { ItemRecord } from "../../core/records/item";
import { controlsWhenReady } from "../players/controls_when_ready";
import { FilmSource } from "../players/film_source";
import { trustedMediaUrl } from "../players/media_url";
import styles from "./item_media.module.css";

interface ItemVideoPlayerProps {
  item: Pick<ItemRecord, "video_file_url" | "rear_image_url">;
  shouldPreload?: boolean;
}

/** Plays the video of an older post, which has no pages. */
export function ItemVideoPlayer({ item, shouldPreload }: ItemVideoPlayerProps) {
  const address = trustedMediaUrl(item.video_file_url);
  if (!address) return null;
  return (
    // eslint-disable-next-line jsx-a11y/media-has-caption -- nobody writes down what children say
    <video
      key={address}
      ref={controlsWhenReady}
      playsInline
      preload={shouldPreload ? "auto" : "none"}
      poster={item.rear_image_url}
      className={styles.video}
    >
      <FilmSource url={address} />
    </video>
  );
}
