import type { XY } from "fabric";
import type { Style } from "../../design/layout/style_sheet";

/** What the round buttons of an object have in common. */
export interface ButtonProps {
  /** The middle of the button on the canvas. */
  point: XY;
  size: number;
  isDisabled: boolean;
  /** False where the canvas decides when Tab reaches the button. */
  focusable: boolean;
}

export function buttonBox({ point: { x, y }, size }: ButtonProps): Style {
  return { left: x - size / 2, top: y - size / 2, width: size, height: size };
}

/** Room for a finger, without reaching into the other button of the object. */
export function hitSlop({ size }: ButtonProps) {
  const above = size / 6;
  return { top: above, bottom: above, left: 10, right: 10 };
}
