import { useState } from "react";
import { ButtonBase } from "../../design/core/button_base";
import type { AlbumImage } from "../records/album_images";
import { PagingView } from "../viewer/paging_view";
import styles from "./album_view.module.css";

interface AlbumViewProps {
  images: readonly AlbumImage[];
  onClick?: () => void;
  /** Says what a press does. */
  label: string;
}

/** The photos of an album, one at a time. */
export function AlbumView({ images, onClick, label }: AlbumViewProps) {
  const [index, setIndex] = useState(0);
  return (
    <div className={styles.album}>
      <PagingView
        items={images}
        currentIndex={index}
        goToIndex={setIndex}
        animatePagingButtons={Boolean(onClick)}
        renderItem={() => {
          const image = images[index];
          const picture = image && (
            <img
              src={image.resizedImageUrl ?? image.imageUrl}
              alt=""
              draggable={false}
              className={styles.picture}
            />
          );
          return onClick ? (
            <ButtonBase aria-label={label} className={styles.surface} onClick={onClick}>
              {picture}
            </ButtonBase>
          ) : (
            picture
          );
        }}
      />
    </div>
  );
}
