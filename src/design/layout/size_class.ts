import { createContext } from "react";

/** How much room a part of the screen has, from small to large. */
export const SIZE_CLASSES = ["xsmall", "small", "medium", "large", "xlarge"] as const;

export type SizeClass = (typeof SIZE_CLASSES)[number];

export type Variants<Value> = { readonly [size in SizeClass]?: Value };

interface LayoutSize {
  /** The smaller of the two below. */
  size: SizeClass;
  width?: SizeClass;
  height?: SizeClass;
  /** As square as a tablet, and not a phone. */
  fullScreenTabletAspectRatio?: boolean;
}

const MEDIUM = SIZE_CLASSES.indexOf("medium");

/** The class of the first limit that the measure is below. */
function fromLimits(measure: number, limits: readonly number[]): SizeClass {
  const index = limits.findIndex((limit) => measure < limit);
  return SIZE_CLASSES.at(index)!;
}

export function fromWidth(width: number): SizeClass {
  return fromLimits(width, [321, 512, 768, 1024]);
}

export function fromHeight(height: number): SizeClass {
  return fromLimits(height, [450, 512, 614, 812]);
}

export function isSizeOrLarger(size: SizeClass, other: SizeClass): boolean {
  return SIZE_CLASSES.indexOf(size) >= SIZE_CLASSES.indexOf(other);
}

export function fromCombinedWidthAndHeight(width: number, height: number): SizeClass {
  const [byWidth, byHeight] = [fromWidth(width), fromHeight(height)];
  return isSizeOrLarger(byWidth, byHeight) ? byHeight : byWidth;
}

/** The variant for the size, else the next one on the way to medium, never beyond it. */
export function getBestVariantForSize<Value>(variants: Variants<Value>, size: SizeClass): Value | undefined {
  let index = SIZE_CLASSES.indexOf(size);
  while (variants[SIZE_CLASSES[index]] === undefined && index !== MEDIUM) index += index < MEDIUM ? 1 : -1;
  return variants[SIZE_CLASSES[index]];
}

export function layoutSizeOf(width: number, height: number, aspectRatioHeightOffset = 0): LayoutSize {
  const byWidth = fromWidth(width);
  return {
    size: fromCombinedWidthAndHeight(width, height),
    width: byWidth,
    height: fromHeight(height),
    fullScreenTabletAspectRatio:
      width / (height + aspectRatioHeightOffset) <= 4 / 3 + 0.1 && isSizeOrLarger(byWidth, "medium"),
  };
}

/** What `LayoutSizeProvider` has measured around a component. */
export const SizeClassContext = createContext<LayoutSize>({ size: "medium" });
