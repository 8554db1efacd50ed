/*
 * Turns a web address into a picture on the page that carries the link. It asks for the link's
 * details, stops if they are refused or no longer wanted, then prepares the preview and places it.
 * The details are returned in each of these cases.
 */
import {
  AssetOrigin,
  convertFileToAssetData,
  createAssetFileName,
  type AssetData,
} from "../../core/assets/asset_data";
import { getBlobFromDataUrl, loadImage } from "../../core/assets/data_urls";
import { IMAGE_MIME_TYPES } from "../../core/assets/file_types";
import { canvasLinkUtils, ObjectLocking, type LinkDetails } from "../../canvas";
import { placeAssets } from "../assets/place_assets";
import type { EditorStore } from "../editor_store";

const { LINK_STATUS, LINK_TYPE } = canvasLinkUtils;

/** Puts a picture of a web page onto the page, which leads there. The answer tells why when nothing was added. */
export async function placeLink(
  editor: EditorStore,
  address: string,
  isStillWanted: () => boolean,
): Promise<LinkDetails> {
  // A failed request becomes an ordinary answer with a network error status. Failures in the later
  // steps still reject.
  const details = await canvasLinkUtils
    .getURLLinkDetails(address, undefined, true)
    .catch((): LinkDetails => ({ url_status: LINK_STATUS.NETWORK_ERROR, url: address }));
  // Checked after the wait, since the person may have moved on meanwhile.
  if (canvasLinkUtils.isRefused(details) || !isStillWanted()) return details;

  const { title, url, encoded_image } = details;
  const preview = await previewOf(encoded_image!);
  // A post that is a link shows nothing else, and can't be moved by accident.
  const isWholePage = editor.tool === "link";
  // Locked at scale 1 for the link tool; otherwise placement gets no options.
  const options = isWholePage ? { scale: 1, lockStatus: ObjectLocking.LOCK_STATUS.LOCKED } : undefined;
  await placeAssets(editor.canvas, [{ ...preview, options }], {
    metadata: {
      kivoraLink: { type: LINK_TYPE.EXTERNAL, destination: url, externalLinkDetails: { title, url } },
    },
    onPlaced: editor.canvas.flashLink,
  });
  return details;
}

/** A file that the storage takes: the service also answers with drawings. */
async function previewOf(address: string): Promise<AssetData> {
  const picture = address.startsWith("data:") ? getBlobFromDataUrl(address) : undefined;
  // A data URL of an accepted image type keeps its bytes; other pictures are redrawn.
  const blob = IMAGE_MIME_TYPES.includes(picture?.type ?? "") ? picture! : await drawAsPng(address);
  return convertFileToAssetData(blob, createAssetFileName(AssetOrigin.LinkImage, blob.type));
}

const DRAWING_WIDTH = 960;

async function drawAsPng(address: string): Promise<Blob> {
  const image = await loadImage(address);
  const canvas = document.createElement("canvas");
  canvas.width = DRAWING_WIDTH;
  // Keeps the proportions: 1600 by 900 becomes 960 by 540.
  canvas.height = Math.round((DRAWING_WIDTH * image.naturalHeight) / image.naturalWidth);
  const context = canvas.getContext("2d")!;
  // Painted before the picture, or transparent parts would stay transparent in the PNG.
  context.fillStyle = "white";
  context.fillRect(0, 0, canvas.width, canvas.height);
  context.drawImage(image, 0, 0, canvas.width, canvas.height);
  // Without a type argument toBlob makes a PNG, and it passes null when it can't.
  const blob = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve));
  if (!blob) throw new Error("The picture of a link could not be drawn");
  return blob;
}
