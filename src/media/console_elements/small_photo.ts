import { convertFileToAssetData, readFileAsDataUrl } from "../../core/assets/asset_data";
import { getBlobFromDataUrl } from "../../core/assets/data_urls";
import { resizeImageAsset } from "../../core/assets/resize_image";
import { resizePickedImageAsset } from "../files/resize_picked_image_asset";

/** Pictures of people and classes travel inside a request. */
const MOST_CHARACTERS = 425_000;
const STEP = 100;

/** The photo as a data URL, upright, and as small as it takes. Rejects when it can't be read. */
export async function readSmallPhoto(photo: Blob, maxDimension: number): Promise<string> {
  const upright = await resizePickedImageAsset(convertFileToAssetData(photo), maxDimension);
  let dataUrl = await readFileAsDataUrl(upright.file!);
  for (let side = maxDimension - STEP; dataUrl.length > MOST_CHARACTERS && side > 0; side -= STEP) {
    const smaller = await resizeImageAsset(convertFileToAssetData(upright.file!), side);
    dataUrl = await readFileAsDataUrl(smaller.file!);
    URL.revokeObjectURL(smaller.assetUrl);
  }
  URL.revokeObjectURL(upright.assetUrl);
  return dataUrl;
}

/** The same for a photo that is a data URL already. */
export async function shrinkPhoto(dataUrl: string, maxDimension: number): Promise<string> {
  if (dataUrl.length <= MOST_CHARACTERS) return dataUrl;
  return readSmallPhoto(getBlobFromDataUrl(dataUrl), maxDimension);
}
