import type { Size } from "../../core/records/item";

/** Where a page's picture lies in its box, in pixels of the screen. */
export interface FittedImage {
  /** Of the box. */
  width: number;
  height: number;
  /** Pixels of the screen for each pixel of the picture. */
  scale: number;
  imageWidth: number;
  imageHeight: number;
  left: number;
  top: number;
}

/** Fits the picture in whole. With a height to stay under, the box becomes no higher than a wide picture needs. */
export function fitImage(
  { width = 0, height = 0 }: Partial<Size>,
  view: { width: number; height: number },
  maxHeight?: number,
): FittedImage {
  const aspect = width / (height || 1);
  let viewHeight = maxHeight ?? view.height;
  const viewWidth = view.width || viewHeight * aspect;
  viewHeight ||= viewWidth / (aspect || 1);
  const fillsWidth = viewWidth / viewHeight < aspect;
  const scale = fillsWidth ? viewWidth / (width || 1) : viewHeight / (height || 1);
  const [imageWidth, imageHeight] = [width * scale, height * scale];
  if (fillsWidth && maxHeight !== undefined) viewHeight = imageHeight;
  return {
    width: viewWidth,
    height: viewHeight,
    scale,
    imageWidth,
    imageHeight,
    left: fillsWidth ? 0 : (viewWidth - imageWidth) / 2,
    top: fillsWidth ? (viewHeight - imageHeight) / 2 : 0,
  };
}
