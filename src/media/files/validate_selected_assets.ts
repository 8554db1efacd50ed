import type { AssetData } from "../../core/assets/asset_data";
import { IMAGE_MIME_TYPES } from "../../core/assets/file_types";

export const FileUploadError = {
  /** A mixture of kinds. */
  INVALID_SET_OF_FILES: 0,
  /** More than allowed. */
  TOO_MANY_IMAGES: 1,
  FILE_TOO_LARGE: 2,
} as const;
export type FileUploadError = (typeof FileUploadError)[keyof typeof FileUploadError];

export const isImageFile = ({ mimeType }: Pick<AssetData, "mimeType">) => IMAGE_MIME_TYPES.includes(mimeType);

/** A post holds some photos, or a single file of another kind. Answers what can stay, and what was wrong. */
export function validateSelectedAssets<Asset extends Pick<AssetData, "mimeType">>(
  chosen: readonly Asset[],
  maxCount: number,
  isTooLarge: (asset: Asset) => boolean,
): { errors: FileUploadError[]; assets: Asset[] } {
  const errors: FileUploadError[] = [];
  let assets = chosen.filter((asset) => !isTooLarge(asset));
  if (assets.length < chosen.length) errors.push(FileUploadError.FILE_TOO_LARGE);
  if (assets.length > 1 && !assets.every(isImageFile)) {
    errors.push(FileUploadError.INVALID_SET_OF_FILES);
    const images = assets.filter(isImageFile);
    assets = images.length ? images : assets.slice(0, 1);
  }
  if (assets.length > maxCount) {
    errors.push(FileUploadError.TOO_MANY_IMAGES);
    assets = assets.slice(0, maxCount);
  }
  return { errors, assets };
}
