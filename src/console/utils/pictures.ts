import { loadImage } from "../../core/assets/data_urls";
import { buildSettings } from "../../core/build_settings";

export { loadImage };

/** The address of a stored picture in another size. `picture` is its address or its key at the service. */
export function getAdjustedImageUrl(
  picture: string,
  width?: number,
  height?: number,
  noClip = false,
): string {
  return [
    `${buildSettings.filesOrigin}/files/resize?url=${encodeURIComponent(picture)}`,
    !noClip && "mode=clip",
    width && `w=${width}`,
    height && `h=${height}`,
  ]
    .filter(Boolean)
    .join("&");
}

/** As the data URL of a PNG. */
export function adjustImageSize(image: CanvasImageSource, width: number, height: number): string {
  const { canvas, context } = createCanvas(width, height);
  context.drawImage(image, 0, 0, width, height);
  return canvas.toDataURL("image/png");
}

/** Gives the turned picture as the data URL of a PNG, with its size; an unturned one comes back as it is. */
export async function rotateImageByDegrees(
  source: string,
  degrees: number,
  callback: (picture: string, width?: number, height?: number) => void,
): Promise<void> {
  if (degrees === 0) {
    callback(source);
    return;
  }
  const image = await loadImage(source);
  const isOnItsSide = Math.abs(degrees / 90) % 2 === 1;
  const [width, height] = isOnItsSide ? [image.height, image.width] : [image.width, image.height];
  const { canvas, context } = createCanvas(width, height);
  context.translate(width / 2, height / 2);
  context.rotate((degrees * Math.PI) / 180);
  context.drawImage(image, -image.width / 2, -image.height / 2);
  callback(canvas.toDataURL("image/png"), width, height);
}

export function rotateImageCounterclockwise(
  source: string,
  callback: Parameters<typeof rotateImageByDegrees>[2],
): Promise<void> {
  return rotateImageByDegrees(source, -90, callback);
}

/** The largest box of four to three that fits. */
export function getDisplayDimensionsWithRatio(
  width: number,
  height: number,
): { width: number; height: number } {
  const widest = (4 / 3) * height;
  return width >= widest ? { width: widest, height } : { width, height: (3 / 4) * width };
}

function createCanvas(width: number, height: number) {
  const canvas = document.createElement("canvas");
  Object.assign(canvas, { width, height });
  return { canvas, context: canvas.getContext("2d")! };
}
