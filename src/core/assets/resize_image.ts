import { convertFileToAssetData, type AssetData } from "./asset_data";
import { loadImage } from "./data_urls";

/** Pixels of the longer side, unless the flag "image-resize-max-dimension" says otherwise. */
const USUAL_MAX_DIMENSION = 2048;
const JPEG_QUALITY = 0.92;

export function imageResizeMaxDimension(flagValue: unknown): number {
  return Number(flagValue) || USUAL_MAX_DIMENSION;
}

/**
 * A photo as it goes onto a page and up: upright, and on neither side longer than `maxDimension`. One that is so already
 * is answered as it came; otherwise its object URL ends here, and the new one lives until its user revokes it.
 */
export async function resizeImageAsset(
  photo: AssetData,
  maxDimension = USUAL_MAX_DIMENSION,
  /** As the camera noted it. Browsers show photos upright by themselves; others that read the file may not. */
  orientation = 1,
): Promise<AssetData> {
  const image = await loadImage(photo.assetUrl).catch(() => {
    throw new Error(`The picture can't be read: ${photo.mimeType}, ${photo.fileSize} bytes`);
  });
  const { naturalWidth, naturalHeight } = image;
  const scale = Math.min(1, maxDimension / Math.max(naturalWidth, naturalHeight));
  if (scale === 1 && orientation === 1) return photo;
  const resized = await draw(image, naturalWidth * scale, naturalHeight * scale, photo.mimeType);
  URL.revokeObjectURL(photo.assetUrl);
  return { ...photo, ...convertFileToAssetData(resized, photo.fileName) };
}

async function draw(image: HTMLImageElement, width: number, height: number, type: string): Promise<Blob> {
  const canvas = document.createElement("canvas");
  canvas.width = Math.max(1, Math.round(width));
  canvas.height = Math.max(1, Math.round(height));
  canvas.getContext("2d")!.drawImage(image, 0, 0, canvas.width, canvas.height);
  // Drawings and screenshots stay sharp, and may be see-through.
  const kind = type === "image/png" ? type : "image/jpeg";
  const blob = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, kind, JPEG_QUALITY));
  // Browsers free the memory of a canvas late, but at once when it has no size.
  canvas.width = canvas.height = 0;
  if (!blob) throw new Error("The picture is too large for this device");
  return blob;
}
