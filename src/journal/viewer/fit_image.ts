import type { Size } from "../../core/records/item";

/** Where a page's picture lies in its box, in pixels of the screen. It begins at the top. */
export interface FittedImage {
  /** Of the box. */
  width: number;
  height: number;
  /** Pixels of the screen for each pixel of the picture. */
  scale: number;
  imageWidth: number;
  imageHeight: number;
  left: number;
  /** Those that turn pages stand in a strip below the box, and not over it. */
  hasButtonsBelow?: boolean;
}

/** The height of that strip, and the room for the buttons at each side of a picture, over whose margin they may reach. */
const BELOW = 50;
const BESIDE = 28;

/** Fits the picture in whole, with that much room at its sides. The box becomes no higher than a wide picture needs. */
export function fitImage(
  { width = 0, height = 0 }: Partial<Size>,
  boxWidth: number,
  maxHeight: number,
  beside = 0,
): FittedImage {
  const scale = Math.min((boxWidth - 2 * beside) / (width || 1), maxHeight / (height || 1));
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

/** On phones the buttons would cover words. They get room where the picture stays larger, which is mostly below it. */
export function fitWithButtons(size: Partial<Size>, boxWidth: number, maxHeight: number): FittedImage {
  const above = fitImage(size, boxWidth, maxHeight - BELOW);
  const between = fitImage(size, boxWidth, maxHeight, BESIDE);
  const hasButtonsBelow = above.scale > between.scale;
  return { ...(hasButtonsBelow ? above : between), hasButtonsBelow };
}
