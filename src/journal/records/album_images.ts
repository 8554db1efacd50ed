/*
 * Turns the image records of an album into plain objects in the same order; a missing list gives
 * an empty one.
 */
import type { ItemRecord } from "../../core/records/item";
import { getAdjustedImageUrl } from "../../core/utils/resizable_image_url";

export interface AlbumImage {
  imageUrl: string;
  width: number;
  height: number;
  /** Fits the box that was asked for. */
  resizedImageUrl?: string;
}

export function getFormattedAlbumImageList(
  images: ItemRecord["album_image_info_list"] = [],
  width?: number,
  height?: number,
): AlbumImage[] {
  // Unless both bounds are given and above zero, `resizedImageUrl` is left out altogether.
  return images.map(({ image_url, image_size, image_resize_key }) => ({
    imageUrl: image_url,
    width: image_size.width,
    height: image_size.height,
    ...(width && height && { resizedImageUrl: getAdjustedImageUrl(image_resize_key, width, height, true) }),
  }));
}
