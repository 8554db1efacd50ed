import { imageResizeMaxDimension, resizeImageAsset } from "../../core/assets/resize_image";
import { loadCanvasAsset } from "./load_canvas_asset";
import type { Placer } from "./place_assets";

export const placeImage: Placer = async (editor, asset, options) => {
  const largest = imageResizeMaxDimension(editor.featureFlags.imageResizeMaxDimension);
  const prepared = await resizeImageAsset(asset, largest);
  await loadCanvasAsset(editor, "image", prepared.assetUrl, options);
  return prepared;
};
