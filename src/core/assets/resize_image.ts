import { convertFileToAssetData, type AssetData } from "./asset_data";
import { loadImage } from "./data_urls";
import { tellsPlace } from "./photo_notes";

/** Pixels of the longer side, unless the flag "image-resize-max-dimension" says otherwise. */
const USUAL_MAX_DIMENSION = 2048;
const JPEG_QUALITY = 0.92;

export function imageResizeMaxDimension(flagValue: unknown): number {
  return Number(flagValue) || USUAL_MAX_DIMENSION;
}

/**
 * A photo as it goes onto a page and up: upright, on neither side longer than `maxDimension`, in a form that all browsers
 * show, and without the place where it was taken. One that is so already is answered as it came; otherwise its object URL
 * ends here, and the new one lives until its user revokes it.
 */
export async function resizeImageAsset(
  photo: AssetData,
  maxDimension = USUAL_MAX_DIMENSION,
  /** As the camera noted it. Browsers show photos upright by themselves; others that read the file may not. */
  orientation = 1,
  /** By how many degrees it is still to be turned, clockwise. */
  turn = 0,
): Promise<AssetData> {
  const image = await loadImage(photo.assetUrl).catch(() => {
    throw new Error(`The picture can't be read: ${photo.mimeType}, ${photo.fileSize} bytes`);
  });
  const { naturalWidth, naturalHeight } = image;
  const scale = Math.min(1, maxDimension / Math.max(naturalWidth, naturalHeight));
  const isShownEverywhere = photo.mimeType !== "image/heic";
  const isReady = scale === 1 && orientation === 1 && !turn && isShownEverywhere;
  // What is drawn anew holds the picture alone.
  if (isReady && !(photo.file && (await tellsPlace(photo.file)))) return photo;
  const size = [naturalWidth * scale, naturalHeight * scale] as const;
  const resized = await draw(image, size, turn, photo.mimeType);
  URL.revokeObjectURL(photo.assetUrl);
  return { ...photo, ...convertFileToAssetData(resized, photo.fileName) };
}

async function draw(
  image: HTMLImageElement,
  size: readonly [number, number],
  turn: number,
  type: string,
): Promise<Blob> {
  const canvas = document.createElement("canvas");
  const [width, height] = size.map((side) => Math.max(1, Math.round(side)));
  const isOnItsSide = turn % 180 !== 0;
  canvas.width = isOnItsSide ? height : width;
  canvas.height = isOnItsSide ? width : height;
  const context = canvas.getContext("2d")!;
  context.translate(canvas.width / 2, canvas.height / 2);
  context.rotate((turn * Math.PI) / 180);
  context.drawImage(image, -width / 2, -height / 2, width, height);
  // Drawings and screenshots stay sharp, and may be see-through.
  const kind = type === "image/png" ? type : "image/jpeg";
  const blob = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, kind, JPEG_QUALITY));
  // Browsers free the memory of a canvas late, but at once when it has no size.
  canvas.width = canvas.height = 0;
  if (!blob) throw new Error("The picture is too large for this device");
  return blob;
}
