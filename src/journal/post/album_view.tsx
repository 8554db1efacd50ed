import { useState } from "react";
import type { ItemRecord } from "../../core/records/item";
import { getAdjustedImageUrl } from "../../core/utils/resizable_image_url";
import { ButtonBase } from "../../design/core/button_base";
import { PagingView } from "../viewer/paging_view";
import styles from "./album_view.module.css";

interface AlbumViewProps {
  images: ItemRecord["album_image_info_list"];
  /** Width and height of the box for which the pictures are asked. */
  size: number;
  onClick?: () => void;
  /** Says what a press does. */
  label: string;
}

/** The photos of an album, one at a time. */
export function AlbumView({ images = [], size, onClick, label }: AlbumViewProps) {
  const [index, setIndex] = useState(0);
  const image = images[index];
  const picture = image && (
    <img
      src={getAdjustedImageUrl(image.image_resize_key, size, size, true)}
      alt=""
      draggable={false}
      className={styles.picture}
    />
  );
  return (
    <div className={styles.album}>
      <PagingView count={images.length} index={index} onTurn={setIndex} hasNarrowButtons={Boolean(onClick)}>
        {onClick ? (
          <ButtonBase aria-label={label} className={styles.surface} onClick={onClick}>
            {picture}
          </ButtonBase>
        ) : (
          picture
        )}
      </PagingView>
    </div>
  );
}
