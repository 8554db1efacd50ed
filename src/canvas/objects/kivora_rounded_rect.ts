/*
 * Draws a rectangle whose corner radius is worked out from its current size, for the outline and
 * the minimum width alike.
 */
import { classRegistry } from "fabric";
import { OutlinedShape } from "./outlined_shape";

const MIN_SIDE = 50;
const MAX_CORNER_RADIUS = 65;

export class KivoraRoundedRect extends OutlinedShape {
  static override type = "kivoraRoundedRect";

  getUserManipulationMinWidth(): number {
    return Math.max(2 * this._getCornerRadius(), MIN_SIDE);
  }

  getUserManipulationMinHeight(): number {
    return MIN_SIDE;
  }

  _getCornerRadius(): number {
    // An eighth of the shorter side: 250 by 250 gives 31.25. The cap takes over once that side
    // passes 520.
    return Math.min(Math.min(this.width, this.height) / 8, MAX_CORNER_RADIUS);
  }

  protected override traceOutline(context: CanvasRenderingContext2D): void {
    const [x, y, radius] = [this.width / 2, this.height / 2, this._getCornerRadius()];
    // Starting in the middle of the top edge leaves all four corners to arcTo; closing the path in
    // OutlinedShape draws the last half edge.
    context.moveTo(0, -y);
    context.arcTo(x, -y, x, y, radius);
    context.arcTo(x, y, -x, y, radius);
    context.arcTo(-x, y, -x, -y, radius);
    context.arcTo(-x, -y, x, -y, radius);
  }
}

classRegistry.setClass(KivoraRoundedRect);
