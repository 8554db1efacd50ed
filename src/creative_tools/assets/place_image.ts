import { imageResizeMaxDimension } from "../../core/assets/resize_image";
import { resizePickedImageAsset } from "../../media";
import { loadCanvasAsset } from "./load_canvas_asset";
import type { Placer } from "./place_assets";

export const placeImage: Placer = async (editor, asset, options) => {
  const largest = imageResizeMaxDimension(editor.featureFlags.imageResizeMaxDimension);
  const prepared = await resizePickedImageAsset(asset, largest);
  await loadCanvasAsset(editor, "image", prepared.assetUrl, options);
  return prepared;
};
