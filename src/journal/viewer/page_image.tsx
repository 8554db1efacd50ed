/*
 * Draws a page's composite picture at the place and size that the fit gives, and logs an error
 * when it can't be loaded.
 */
import { loggingService } from "../../core/logging/logging_service";
import type { ItemPageRecord } from "../../core/records/item";
import type { FittedImage } from "./fit_image";
import styles from "./click_map_view.module.css";

interface PageImageProps {
  itemId: string;
  page: ItemPageRecord;
  src: string | undefined;
  fit: FittedImage;
  alt?: string;
}

/** What the children have made: always whole, never cropped. */
export function PageImage({ itemId, page, src, fit, alt = "" }: PageImageProps) {
  // An empty address counts as none, so nothing is drawn and no failure is logged.
  if (!src) return null;
  // The log gets the address without its query, and whether the browser was online, which helps to
  // tell a lost connection from a missing picture.
  const reportFailure = () => {
    loggingService.error("Error loading composite image", {
      itemId,
      itemPageId: page.item_page_id,
      assetUrl: src.split("?")[0],
      isOnline: navigator.onLine,
      origin: "Collection feed item page",
    });
  };
  return (
    <img
      src={src}
      alt={alt}
      draggable={false}
      data-testid={`:item-${page.item_page_id}`}
      className={styles.image}
      style={{ left: fit.left, width: fit.imageWidth, height: fit.imageHeight }}
      onError={reportFailure}
    />
  );
}
