/*
 * Draws a block arrow around the origin and says how small a user may make it. The head's width
 * follows from the height alone, and both the outline and the minimum width ask the same method
 * for it, so widening the arrow lengthens just the shaft.
 */
import { classRegistry } from "fabric";
import { OutlinedShape } from "./outlined_shape";

const MIN_WIDTH = 64;
const MIN_HEIGHT = 24;

/** A block arrow that points to the right. */
export class KivoraArrow extends OutlinedShape {
  static override type = "kivoraArrow";
  static override ownDefaults = { ...OutlinedShape.ownDefaults, _controlsVisibility: { mt: false } };

  getUserManipulationMinWidth(): number {
    // Leaves room for a shaft half as long as the head: height 100 gives a head of 75 and a
    // minimum of 112.5. Below a height of about 57, MIN_WIDTH wins.
    return Math.max(1.5 * this._getHeadWidthForHeight(this.height), MIN_WIDTH);
  }

  getUserManipulationMinHeight(): number {
    return MIN_HEIGHT;
  }

  _getHeadWidthForHeight(height: number): number {
    return 0.75 * height;
  }

  protected override traceOutline(context: CanvasRenderingContext2D): void {
    const [right, bottom] = [this.width / 2, this.height / 2];
    const headBase = right - this._getHeadWidthForHeight(this.height);
    // Half the shaft's thickness: at height 100 it reaches from -12.5 to 12.5.
    const shaft = this.height / 8;
    context.moveTo(-right, -shaft);
    context.lineTo(headBase, -shaft);
    context.lineTo(headBase, -bottom);
    context.lineTo(right, 0);
    context.lineTo(headBase, bottom);
    context.lineTo(headBase, shaft);
    context.lineTo(-right, shaft);
  }
}

classRegistry.setClass(KivoraArrow);
