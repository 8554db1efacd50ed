/*
 * Draws a horizontal bar that is thinner than its object by a fixed margin above and below. The
 * minimum height and the outline take that margin from one method, so a change to it keeps the
 * thinnest bar at MIN_THICKNESS.
 */
import { classRegistry } from "fabric";
import { OutlinedShape } from "./outlined_shape";

const MIN_WIDTH = 64;
const MIN_THICKNESS = 6;
const MAX_HEIGHT = 50;

/** A bar with room above and below, so that thin ones can be caught. */
export class KivoraLine extends OutlinedShape {
  static override type = "kivoraLine";
  static override ownDefaults = {
    ...OutlinedShape.ownDefaults,
    _controlsVisibility: { tl: false, tr: false, bl: false, br: false, mt: false },
  };

  getUserManipulationMinWidth(): number {
    return MIN_WIDTH;
  }

  getUserManipulationMinHeight(): number {
    return MIN_THICKNESS + 2 * this._getVerticalMargin();
  }

  getUserManipulationMaxHeight(): number {
    return MAX_HEIGHT;
  }

  _getVerticalMargin(): number {
    return 12;
  }

  protected override traceOutline(context: CanvasRenderingContext2D): void {
    // A height of 36 gives a bar 12 thick; the height limits of 30 and 50 give 6 and 26.
    const thickness = this.height - 2 * this._getVerticalMargin();
    context.rect(-this.width / 2, -thickness / 2, this.width, thickness);
  }
}

classRegistry.setClass(KivoraLine);
