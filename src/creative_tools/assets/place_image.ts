import { imageResizeMaxDimension } from "../../core/assets/resize_image";
import { resizePickedImageAsset } from "../../media";
import { loadCanvasAsset } from "./load_canvas_asset";
import type { Placer } from "./place_assets";

export const placeImage: Placer = async (editor, asset, options) => {
  const largest = imageResizeMaxDimension(editor.featureFlags.imageResizeMaxDimension);
  // The phone app keeps some to itself, and sends them up.
  const photo = asset.file ? await resizePickedImageAsset(asset, largest) : asset;
  await loadCanvasAsset(editor, "image", photo.assetUrl, options);
  return [photo];
};
