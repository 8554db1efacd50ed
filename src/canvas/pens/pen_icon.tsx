/*
 * Renders one tool as an svg whose pixel size depends on the size class, or on the full-screen
 * tablet layout, and whose colour depends on its state. The drawing itself comes from the table of
 * drawings and is scaled to that size by the view box.
 */
import { use } from "react";
import { getBestVariantForSize, SizeClassContext, type Variants } from "../../design/layout/size_class";
import { Colors } from "../../design/theme/colors";
import type { PenId } from "./pen_definitions";
import { PEN_DRAWINGS } from "./pen_drawings";

type IconSize = readonly [width: number, height: number];

/**
 * The tablet size stands outside the size classes: a flag from the parent picks it, whatever the
 * class is.
 */
interface IconSizes extends Variants<IconSize> {
  /** When the editor fills a tablet. */
  fullScreenTablet: IconSize;
}

const PEN_SIZES: IconSizes = {
  small: [20, 115],
  medium: [35, 140],
  large: [38, 150],
  fullScreenTablet: [29, 155],
};

/** Width and height in pixels. */
const PEN_ICONS: Record<PenId, IconSizes> = {
  hand: { small: [25, 120], medium: [43, 145], large: [50, 155], fullScreenTablet: [35, 160] },
  pencil: PEN_SIZES,
  pen: PEN_SIZES,
  highlighter: PEN_SIZES,
  glitter_pen: PEN_SIZES,
  eraser: PEN_SIZES,
  pointer: { small: [25, 110], medium: [40, 130], large: [45, 140], fullScreenTablet: [33, 145] },
};

/** Tools that show no colour of their own when they are chosen. */
const CHOSEN_COLORS: Partial<Record<PenId, string>> = {
  hand: Colors.primary,
  eraser: Colors.pencilOrange,
  pointer: Colors.primary,
};

interface PenIconProps {
  type: PenId;
  /** The colour that the tool draws with. */
  fill: string;
  selected?: boolean;
  isDisabled?: boolean;
  hasFullScreenTabletAspectRatio?: boolean;
}

/** A drawing tool, standing upright. The chosen one wears its colour. */
export function PenIcon({ type, fill, selected, isDisabled, hasFullScreenTabletAspectRatio }: PenIconProps) {
  const { size } = use(SizeClassContext);
  const sizes = PEN_ICONS[type];
  const [width, height] = hasFullScreenTabletAspectRatio
    ? sizes.fullScreenTablet
    : getBestVariantForSize(sizes, size)!;
  const drawing = PEN_DRAWINGS[type];
  // Being disabled wins over being chosen: the tool is then grey and has no shadow.
  const isColored = selected && !isDisabled;
  // The view box takes its height from the icon's proportions, so that the drawing is scaled alike
  // both ways and fills the width. A pen at medium size is 35 by 140 pixels and shows 29 * 140 /
  // 35 = 116 units of its length; the rest is cut off.
  return (
    <svg
      width={width}
      height={height}
      viewBox={`${-drawing.width / 2} 0 ${drawing.width} ${(drawing.width * height) / width}`}
      aria-hidden
      style={{
        flex: "none",
        marginTop: type === "pointer" ? 5 : undefined,
        opacity: isDisabled ? 0.5 : undefined,
        filter: isColored ? `drop-shadow(0 0 1px ${Colors.darkGray})` : undefined,
      }}
    >
      {drawing.draw(isColored ? (CHOSEN_COLORS[type] ?? fill) : Colors.textDisabled)}
    </svg>
  );
}
