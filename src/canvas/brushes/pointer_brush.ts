/*
 * Draws a picture of a hand at the pointer on the canvas's top layer, and wipes it when the
 * pointer is released. Press and move both store a position and draw from it, and each drawing is
 * announced with an event on the canvas.
 */
import { BaseBrush, type Canvas, type Point } from "fabric";
import { ImageAssets } from "../../design/pictures/image_assets";

interface PointerSize {
  width: number;
  /** From the tip of the finger to the picture's top left corner. */
  tip: { x: number; y: number };
}

const SMALL: PointerSize = { width: 35, tip: { x: 20, y: 43 } };
const MEDIUM: PointerSize = { width: 55, tip: { x: 25, y: 48 } };
const LARGE: PointerSize = { width: 70, tip: { x: 30, y: 55 } };

/** Shows a pointing hand, for instance in a screen recording. It changes nothing on the page. */
export class PointerBrush extends BaseBrush {
  readonly #picture = new Image();
  #position: Point | undefined;

  constructor(canvas: Canvas) {
    super(canvas);
    this.#picture.src = ImageAssets.Canvas.pointer_tool_blue;
  }

  override onMouseDown(pointer: Point): void {
    this.onMouseMove(pointer);
  }

  override onMouseMove(pointer: Point): void {
    // Kept in the coordinates of the view, not of the page, so the hand has the same size at each
    // zoom.
    this.#position = pointer.transform(this.canvas.viewportTransform);
    this._render();
  }

  override onMouseUp(): void {
    this.#position = undefined;
    this.canvas.clearContext(this.canvas.contextTop);
  }

  override _render(): void {
    const { canvas } = this;
    // Nothing redraws when the picture arrives; until then the hand waits for the next move.
    if (!this.#position || !this.#picture.complete) return;
    // Both limits belong to MEDIUM: a canvas 768 or 512 wide gets 55. At 1000 wide and position
    // (200, 100), LARGE puts a picture of 70 by 105 at (170, 45).
    const { width, tip } = canvas.width > 768 ? LARGE : canvas.width < 512 ? SMALL : MEDIUM;
    canvas.clearContext(canvas.contextTop);
    const { x, y } = this.#position;
    canvas.contextTop.drawImage(this.#picture, x - tip.x, y - tip.y, width, 1.5 * width);
    canvas.fire("kivoraBrush:render", { target: this });
  }
}
