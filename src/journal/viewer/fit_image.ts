import type { Size } from "../../core/records/item";

/** Where a page's picture lies in its box, in pixels of the screen. Its styles centre it between top and bottom. */
export interface FittedImage {
  /** Of the box. */
  width: number;
  height: number;
  /** Pixels of the screen for each pixel of the picture. */
  scale: number;
  imageWidth: number;
  imageHeight: number;
  left: number;
}

/** Fits the picture in whole. The box becomes no higher than a wide picture needs. */
export function fitImage(
  { width = 0, height = 0 }: Partial<Size>,
  boxWidth: number,
  maxHeight: number,
): FittedImage {
  const scale = Math.min(boxWidth / (width || 1), maxHeight / (height || 1));
  const [imageWidth, imageHeight] = [width * scale, height * scale];
  return {
    width: boxWidth,
    height: imageHeight || maxHeight,
    scale,
    imageWidth,
    imageHeight,
    left: (boxWidth - imageWidth) / 2,
  };
}
