import { AssetOrigin, convertFileToAssetData, createAssetFileName } from "../../core/assets/asset_data";
import { getBlobFromDataUrl } from "../../core/assets/data_urls";
import { getMimeTypeFromUrl } from "../../core/assets/file_types";
import { WebEvents, type WebEventPayloads } from "../../design/events/web_events";
import { canvasLinkUtils, webHref } from "../../canvas";
import type { CanvasStore } from "../drawing/canvas_store";
import { placeAssets } from "./place_assets";

const PICTURE_TYPES = ["image/png", "image/jpeg"];

/** Our browser extension sends pictures of other web pages here. They lead back there. */
export function followScreenshots(canvas: CanvasStore): () => void {
  const place = (update: WebEventPayloads["canvasUpdate"]) => void placeScreenshot(canvas, update);
  WebEvents.addListener(document, "canvasUpdate", place);
  return () => WebEvents.removeListener(document, "canvasUpdate", place);
}

async function placeScreenshot(
  canvas: CanvasStore,
  { action, imageURL = "", siteURL, bounds, animation }: WebEventPayloads["canvasUpdate"],
): Promise<void> {
  // Any other script of the page could say that it is the extension.
  const type = imageURL.startsWith("data:") && getMimeTypeFromUrl(imageURL);
  if (action !== "add_image" || !type || !PICTURE_TYPES.includes(type)) return;
  const picture = getBlobFromDataUrl(imageURL);
  const address = webHref(siteURL);
  await placeAssets(
    canvas,
    [convertFileToAssetData(picture, createAssetFileName(AssetOrigin.ChromeExtensionImage, type))],
    {
      // Who has cut it out goes on with it.
      setAsActiveObject: Boolean(bounds),
      animation: animation === "bounce" || animation === "fadeIn" ? animation : undefined,
      metadata: { siteURL: address, originalSource: "chrome_extension" },
      onPlaced(image) {
        if (!address) return;
        const tellOfLink = () => canvas.scene?.editing.changed(image);
        // Without its link it is still a picture.
        canvasLinkUtils.setExternalLink(image, address).then(tellOfLink, () => {});
      },
    },
  );
}
