interface PopoverPlace {
  areaWidth: number;
  pickerLeft: number;
  pickerWidth: number;
  popoverWidth: number;
  /** Of the chosen tool, from 0. */
  position: number;
  toolCount: number;
}

const EDGE = 10;

/** How far the middle of the size popover lies beside the middle of the pen row, as a CSS length. */
export function placePopover(place: PopoverPlace): string {
  const { areaWidth, pickerLeft, pickerWidth, popoverWidth, position, toolCount } = place;
  const middle = pickerLeft + pickerWidth / 2;
  if (areaWidth < 512) return "0px";
  if (position === 0 && areaWidth < 900) return `${EDGE - middle + popoverWidth / 2}px`;
  if (position === toolCount - 1 && areaWidth < 1000)
    return `${areaWidth - EDGE - middle - popoverWidth / 2}px`;
  return `${(100 / (2 * toolCount)) * (2 * position - (toolCount - 1))}%`;
}
