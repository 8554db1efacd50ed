import { Point, util, type Canvas, type FabricObject } from "fabric";
import { paintedBox } from "./object_geometry";

interface Background {
  stroke: FabricObject;
  picture: HTMLCanvasElement;
  /** Pixels of the screen. */
  left: number;
  top: number;
}

/**
 * What was to be seen at the places of the newest strokes before these were drawn. So one of them can be taken back
 * without drawing all that lies below it. Together they take no more memory than a picture of the page.
 */
export class StrokeBackgrounds {
  /** The newest is the last. */
  readonly #backgrounds: Background[] = [];

  constructor(private readonly canvas: Canvas) {}

  /** To be called just before the stroke is drawn, above all else. */
  keep(stroke: FabricObject): void {
    const { lowerCanvasEl: page, viewportTransform } = this.canvas;
    const scale = this.canvas.getRetinaScaling();
    const [box] = paintedBox(stroke);
    if (!box) return;
    const toPixels = (x: number, y: number) =>
      new Point(x, y).transform(viewportTransform).scalarMultiply(scale);
    const start = toPixels(box.left, box.top);
    const end = toPixels(box.left + box.width, box.top + box.height);
    const left = Math.max(Math.floor(start.x) - 1, 0);
    const top = Math.max(Math.floor(start.y) - 1, 0);
    const width = Math.min(Math.ceil(end.x) + 1, page.width) - left;
    const height = Math.min(Math.ceil(end.y) + 1, page.height) - top;
    if (width <= 0 || height <= 0) return;
    const picture = Object.assign(util.createCanvasElement(), { width, height });
    picture.getContext("2d")!.drawImage(page, -left, -top);
    this.#backgrounds.push({ stroke, picture, left, top });
    while (this.#pixels > page.width * page.height) release(this.#backgrounds.shift()!);
  }

  /** Whether these are the newest strokes. Then they are no longer to be seen. */
  uncover(strokes: FabricObject[]): boolean {
    const newest = this.#backgrounds.slice(-strokes.length);
    if (!strokes.length || !strokes.every((stroke, index) => stroke === newest[index]?.stroke)) return false;
    const context = this.canvas.getContext();
    context.save();
    context.resetTransform();
    for (const background of newest.reverse()) {
      context.drawImage(background.picture, background.left, background.top);
      this.#backgrounds.pop();
      release(background);
    }
    context.restore();
    return true;
  }

  /** The page has been drawn anew, and may have changed below them. */
  forget(): void {
    this.#backgrounds.splice(0).forEach(release);
  }

  get #pixels(): number {
    return this.#backgrounds.reduce((sum, { picture }) => sum + picture.width * picture.height, 0);
  }
}

/** Browsers free the memory of a canvas late, but at once when it has no size. */
function release({ picture }: Background): void {
  picture.width = picture.height = 0;
}
