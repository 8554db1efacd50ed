import { Color, util, type PencilBrush, type Point, type TMat2D } from "fabric";

/**
 * Shows a stroke that lets the page shine through, or that glows, while it is drawn. Its pieces would show where they
 * meet. So they are joined out of sight, and what has changed of the whole is copied onto the page.
 */
export class LiveStroke {
  readonly #brush: PencilBrush;
  readonly #pieces: CanvasRenderingContext2D;
  readonly #alpha: number;
  /** From the page to the pixels of the screen. */
  readonly #toPixels: TMat2D;

  constructor(brush: PencilBrush) {
    const { canvas } = brush;
    const { width, height } = canvas.contextTop.canvas;
    const sharpness = canvas.getRetinaScaling();
    const color = new Color(brush.color);
    this.#brush = brush;
    this.#alpha = color.getAlpha();
    this.#toPixels = util.multiplyTransformMatrices(
      [sharpness, 0, 0, sharpness, 0, 0],
      canvas.viewportTransform,
    );
    this.#pieces = Object.assign(document.createElement("canvas"), { width, height }).getContext("2d")!;
    this.#pieces.setTransform(...this.#toPixels);
    brush._setBrushStyles(this.#pieces);
    this.#pieces.strokeStyle = color.setAlpha(1).toRgba();
  }

  curveTo(from: Point, bend: Point, to: Point): void {
    this.#pieces.beginPath();
    this.#pieces.moveTo(from.x, from.y);
    this.#pieces.quadraticCurveTo(bend.x, bend.y, to.x, to.y);
    this.#pieces.stroke();
    this.#copyAround([from, bend, to]);
  }

  /** Browsers free the memory of a canvas late, but at once when it has no size. */
  release(): void {
    this.#pieces.canvas.width = this.#pieces.canvas.height = 0;
  }

  #copyAround(points: Point[]): void {
    const { canvas, width, shadow } = this.#brush;
    const reach = (width / 2 + 1.5 * (shadow?.blur ?? 0)) * this.#toPixels[0] + 1;
    const pixels = points.map((point) => point.transform(this.#toPixels));
    const [xs, ys] = [pixels.map(({ x }) => x), pixels.map(({ y }) => y)];
    const left = Math.floor(Math.min(...xs) - reach);
    const top = Math.floor(Math.min(...ys) - reach);
    const area = [
      left,
      top,
      Math.ceil(Math.max(...xs) + reach) - left,
      Math.ceil(Math.max(...ys) + reach) - top,
    ] as const;

    const context = canvas.contextTop;
    context.save();
    context.resetTransform();
    context.beginPath();
    context.rect(...area);
    context.clip();
    context.clearRect(...area);
    context.globalAlpha = this.#alpha;
    context.drawImage(this.#pieces.canvas, 0, 0);
    context.restore();
  }
}
