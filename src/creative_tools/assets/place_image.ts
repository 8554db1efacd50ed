/*
 * Places a picture in one of two orders, depending on whether its bytes are at hand. With a `file`
 * it is resized first and then shown; without one it is shown by its address while the bytes are
 * still being fetched. Either way the answered asset keeps the address that the object on the page
 * has.
 */
import type { FabricObject } from "fabric";
import { AssetType } from "../../core/assets/file_types";
import { imageResizeMaxDimension } from "../../core/assets/resize_image";
import { getHubkitAssetFileData } from "../../core/host/hubkit_asset";
import { loggingService } from "../../core/logging/logging_service";
import { alertPictureFailed, resizePickedImageAsset } from "../../media";
import { loadCanvasAsset } from "./load_canvas_asset";
import { Refusal, type Placer } from "./placer";

/** It shows at once, and keeps its size: the page counts in its pixels. */
const placePhotoOfPhone: Placer = async (canvas, asset, options) => {
  let object: FabricObject | undefined;
  await loadCanvasAsset(canvas, "image", asset.assetUrl, {
    ...options,
    onPlaced: (placed) => (object = placed),
  });
  try {
    const photo = await getHubkitAssetFileData(asset, AssetType.Image);
    // The object was loaded from this address, so the upload must carry it too, whatever the
    // fetched data says.
    return [{ ...photo, assetUrl: asset.assetUrl }];
  } catch (error) {
    // Without its bytes nobody else would ever see it.
    canvas.scene!.editing.remove(object!);
    throw error;
  }
};

export const placeImage: Placer = async (canvas, asset, options) => {
  if (!asset.file) return placePhotoOfPhone(canvas, asset, options);
  const largest = imageResizeMaxDimension(canvas.flags.value("image-resize-max-dimension"));
  // Only a failed resize becomes a `Refusal`; an error while loading goes on to `placeAssets`,
  // which logs it.
  const photo = await resizePickedImageAsset(asset, largest).catch((error: unknown) => {
    loggingService.error("A photo could not be read", { error });
    throw new Refusal(alertPictureFailed);
  });
  await loadCanvasAsset(canvas, "image", photo.assetUrl, options);
  return [photo];
};
