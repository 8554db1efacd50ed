import { convertFileToAssetData, getFileFromBlob, type AssetData } from "../../core/assets/asset_data";
import { getImageOrientation } from "../../core/assets/photo_notes";
import { resizeImageAsset } from "../../core/assets/resize_image";

/**
 * A chosen photo as it goes onto a page and up: upright for everybody, and no longer than `maxDimension` on either
 * side. Rejects when it can't be read.
 */
export async function resizePickedImageAsset(
  photo: AssetData & { rotationDegree?: number },
  maxDimension?: number,
): Promise<AssetData> {
  const orientation = photo.file ? await getImageOrientation(photo.file).catch(() => 1) : 1;
  // Where the camera has noted it, browsers have turned the photo already.
  const turn = orientation === 1 ? photo.rotationDegree : 0;
  const resized = await resizeImageAsset(photo, maxDimension, orientation, turn);
  return resized === photo && photo.file ? readIntoPage(photo, photo.file) : resized;
}

/** The card or the disk that it was chosen from may be gone when it is drawn or goes up. */
async function readIntoPage(photo: AssetData, file: Blob): Promise<AssetData> {
  const copy = getFileFromBlob(new Blob([await file.arrayBuffer()], { type: file.type }), photo.fileName);
  URL.revokeObjectURL(photo.assetUrl);
  return { ...photo, ...convertFileToAssetData(copy, photo.fileName) };
}
