import type { AssetData } from "../../core/assets/asset_data";
import { resizeImageAsset } from "../../core/assets/resize_image";
import { getImageOrientation } from "./image_orientation";

/**
 * A chosen photo as it goes onto a page and up: upright for everybody, and no longer than `maxDimension` on either
 * side. Rejects when it can't be read.
 */
export async function resizePickedImageAsset(photo: AssetData, maxDimension?: number): Promise<AssetData> {
  const orientation = photo.file ? await getImageOrientation(photo.file).catch(() => 1) : 1;
  return resizeImageAsset(photo, maxDimension, orientation);
}
