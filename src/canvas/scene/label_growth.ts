import { Point, type TBBox, type Textbox } from "fabric";
import type { Room } from "../viewport/canvas_viewport_manager";
import { boxAround } from "./object_geometry";
import type { SceneView } from "./scene_view";

/** Chinese, Japanese and Thai. Between two spaces a label begins no new line, but gets wider. */
export const SPACELESS = /[\p{sc=Han}\p{sc=Hiragana}\p{sc=Katakana}\p{sc=Thai}]/u;

/** The share of their size to which letters may get smaller to spare what stands above them. */
export const SPARING = 0.6;
/** Pixels of letters, where the whole page is shown. */
export const READABLE = 10;

/**
 * A label gives way to its text, so that all of it stays on the page and no tools cover it: it moves up, where it is alone it
 * takes the whole width, and then its letters get smaller. It covers what stands above it only where they would get too
 * small otherwise. When the text is shorter again it goes back.
 */
export class LabelGrowth {
  protected room!: Room;
  #canvasHeight = 0;
  readonly #ownHeight: number;
  #height: number;
  #own: { shape: Partial<Textbox>; place: Point } | undefined;

  constructor(
    readonly label: Textbox,
    protected readonly view: SceneView,
  ) {
    this.measureRoom();
    this.#ownHeight = this.#height = label.height;
  }

  /** To be called when the text has changed. */
  makeRoom(): void {
    const { label } = this;
    this.measureRoom();
    // Most letters begin no new line. But a label that has given way may be at its lowest with a long text and a short one.
    const mayGoBack = this.#own && this.#isLowest;
    if (label.height === this.#height && !this.#isTooWide && !mayGoBack) return;
    if (this.#own) {
      label.set(this.#own.shape);
      this.moveTo(this.#own.place);
      this.#own = undefined;
    }
    // Somebody may have put it at the edge, or a frame there that it fills.
    if (!this.#isLowest || this.#isTooWide) this.#fitIn();
    this.#height = label.height;
  }

  get #isLowest(): boolean {
    const minHeight = this.#own?.shape.minHeight ?? this.label.minHeight;
    return this.label.height <= Math.max(this.#ownHeight, minHeight);
  }

  /** A phone's keyboard takes most of it, but not for long. */
  protected measureRoom(): void {
    const { height } = this.view.element;
    if (height < this.#canvasHeight) return;
    this.#canvasHeight = height;
    this.room = this.view.roomForText;
  }

  /** A title may be wider than what an enlarged page shows. */
  get #isTooWide(): boolean {
    const { label, view } = this;
    const { tl, br } = this.room;
    return label.getMinWidth() * label.scaleX > (br.x - tl.x) * view.zoomLevel && SPACELESS.test(label.text);
  }

  /** The text keeps its beginning, as while it is typed. */
  protected moveTo(place: Point): void {
    this.label.setPositionByOrigin(place, "center", "top");
    this.label.setCoords();
  }

  #fitIn(): void {
    const { label, view } = this;
    const { tl, br } = this.room;
    const place = label.getPositionByOrigin("center", "top");
    const { splitByGrapheme } = label;
    const isTooWide = this.#isTooWide;
    if (isTooWide) {
      place.x = (tl.x + br.x) / 2;
      label.set({ splitByGrapheme: true, width: (br.x - tl.x) / label.scaleX });
      this.moveTo(place);
    }
    const box = boxAround([label]);
    if (!isTooWide && box.top >= tl.y && box.top + box.height <= br.y) return;
    const { width, minHeight, scaleX, scaleY, minScaleLimit } = label;
    this.#own = { shape: { width, minHeight, minScaleLimit, scaleX, scaleY, splitByGrapheme }, place };

    // One that begins low moves up.
    const start = { x: tl.x, y: Math.max(tl.y, Math.min(box.top, (tl.y + br.y) / 2)) };
    const others = this.#others;
    const above = others.filter((other) => this.#isAbove(other, box));
    const endAbove = Math.max(...above.map(({ top, height }) => top + height));
    const clearStart = Math.max(start.y, Math.min(box.top, endAbove));
    const end = { x: br.x, y: br.y };
    if (box.height > br.y - clearStart) {
      const isWidened = !label.angle && above.length === others.length;
      if (isWidened && endAbove > start.y) {
        // A wider page would be shown smaller, with all that is on it, on a device that is less wide.
        const page = view.viewport.getVirtualDimensions();
        start.x = Math.max(tl.x, Math.min(page.left, box.left));
        end.x = Math.min(br.x, Math.max(page.right, box.left + box.width));
      }
      label.set({
        // Room below the text is no reason for smaller letters.
        minHeight: 0,
        width: isWidened ? (end.x - start.x) / scaleX : width,
      });
      this.#shrinkTo(br.y - start.y);
      if (!label.angle) this.#shrinkTo(br.y - clearStart, Math.max(SPARING, this.#readableShare));
      this.moveTo(place);
    }
    view.viewport.bringIntoView([label], { tl: start, br: end });
  }

  get #others(): TBBox[] {
    const objects = this.label.canvas!.getObjects();
    return objects
      .filter((object) => object !== this.label && !object.kivoraImplicitBounds)
      .map((object) => boxAround([object]));
  }

  /** Whoever writes below a question often touches it. */
  #isAbove(other: TBBox, { left, top, width }: TBBox): boolean {
    const { label } = this;
    const halfLine = (label.getHeightOfLine(0) * label.scaleY) / 2;
    const isHigher = other.top + other.height <= top + halfLine;
    return isHigher && other.left < left + width && left < other.left + other.width;
  }

  get #readableShare(): number {
    const { label, view } = this;
    const { zoom } = view.viewport.getVirtualDimensions();
    return READABLE / (label.fontSize * label.scaleY * zoom);
  }

  /** Makes the letters smaller until the text is no higher than that, or they have reached a share of their size. */
  #shrinkTo(height: number, smallest = 0): void {
    const { label } = this;
    const { scaleX, scaleY, minScaleLimit } = label;
    const width = label.width * scaleX;
    let share = 1;
    while (label.getScaledHeight() > height && share > smallest) {
      // Smaller letters make longer lines, too, but not in a list.
      share = Math.max(smallest, share * Math.min(0.95, Math.cbrt(height / label.getScaledHeight())));
      label.minScaleLimit = minScaleLimit * share;
      label.set({ scaleX: scaleX * share, scaleY: scaleY * share, width: width / (scaleX * share) });
    }
  }

  /** Whoever has zoomed in sees what they type. */
  showCaret(): void {
    const { label, view } = this;
    const { left, top, height } = label.getCursorRenderingData();
    const { y } = new Point(left, top + height).transform(label.calcTransformMatrix());
    const { tl, br } = view.freeRoom;
    view.panBy(0, (Math.min(Math.max(y, tl.y), br.y) - y) * view.scale);
  }
}
