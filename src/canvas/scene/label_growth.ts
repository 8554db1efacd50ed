import { Point, type TBBox, type Textbox } from "fabric";
import type { Room } from "../viewport/canvas_viewport_manager";
import { boxAround } from "./object_geometry";
import type { SceneView } from "./scene_view";

/** Chinese, Japanese and Thai. Between two spaces a label begins no new line, but gets wider. */
const SPACELESS = /[\p{sc=Han}\p{sc=Hiragana}\p{sc=Katakana}\p{sc=Thai}]/u;

/**
 * A label gives way to its text, so that all of it stays on the page and no tools cover it: where it is alone it takes the
 * whole width, and then its letters get smaller. When the text is shorter again it goes back.
 */
export class LabelGrowth {
  #room!: Room;
  #canvasHeight = 0;
  readonly #ownHeight: number;
  #height: number;
  #own: { shape: Partial<Textbox>; place: Point } | undefined;

  constructor(
    readonly label: Textbox,
    private readonly view: SceneView,
  ) {
    this.#measureRoom();
    this.#ownHeight = this.#height = label.height;
  }

  /** To be called when the text has changed. */
  makeRoom(): void {
    const { label } = this;
    this.#measureRoom();
    const lowest = Math.max(this.#ownHeight, label.minHeight);
    // Most letters begin no new line. But a label that has given way may be at its lowest with a long text and a short one.
    const mayGoBack = this.#own && label.height <= lowest;
    if (label.height === this.#height && !this.#isTooWide && !mayGoBack) return;
    if (this.#own) {
      label.set(this.#own.shape);
      this.#moveTo(this.#own.place);
      this.#own = undefined;
    }
    // Somebody may have put it at the edge, or a frame there that it fills.
    if (label.height > lowest || this.#isTooWide) this.#fitIn();
    this.#height = label.height;
  }

  /** A phone's keyboard takes most of it, but not for long. */
  #measureRoom(): void {
    const { height } = this.view.element;
    if (height < this.#canvasHeight) return;
    this.#canvasHeight = height;
    this.#room = this.view.roomForText;
  }

  /** A title may be wider than what an enlarged page shows. */
  get #isTooWide(): boolean {
    const { label, view } = this;
    const { tl, br } = this.#room;
    return label.getMinWidth() * label.scaleX > (br.x - tl.x) * view.zoomLevel && SPACELESS.test(label.text);
  }

  /** The text keeps its beginning, as while it is typed. */
  #moveTo(place: Point): void {
    this.label.setPositionByOrigin(place, "center", "top");
    this.label.setCoords();
  }

  #fitIn(): void {
    const { label, view } = this;
    const { tl, br } = this.#room;
    const place = label.getPositionByOrigin("center", "top");
    const { splitByGrapheme } = label;
    const isTooWide = this.#isTooWide;
    if (isTooWide) {
      place.x = (tl.x + br.x) / 2;
      label.set({ splitByGrapheme: true, width: (br.x - tl.x) / label.scaleX });
      this.#moveTo(place);
    }
    const box = boxAround([label]);
    if (!isTooWide && box.top >= tl.y && box.top + box.height <= br.y) return;
    const { width, scaleX, scaleY, minScaleLimit } = label;
    this.#own = { shape: { width, minScaleLimit, scaleX, scaleY, splitByGrapheme }, place };

    // One that begins low moves up, but not over a title.
    const start = { x: tl.x, y: Math.max(tl.y, Math.min(box.top, (tl.y + br.y) / 2)) };
    if (box.height > br.y - start.y) {
      const isWidened = !label.angle && this.#isAlone(box, start.y);
      this.#fill(isWidened ? br.x - tl.x : label.getScaledWidth(), br.y - start.y);
      this.#moveTo(place);
    }
    view.viewport.bringIntoView([label], { tl: start, br });
  }

  /** Nothing is on the page but titles above it. */
  #isAlone({ left, width }: TBBox, top: number): boolean {
    const { label } = this;
    return label.canvas!.getObjects().every((other) => {
      if (other === label || other.kivoraImplicitBounds) return true;
      const title = boxAround([other]);
      const isAbove = title.top + title.height <= top;
      return isAbove && title.left < left + width && left < title.left + title.width;
    });
  }

  #fill(width: number, height: number): void {
    const { label } = this;
    label.set({ width: width / label.scaleX });
    while (label.getScaledHeight() > height) {
      // Smaller letters make longer lines, too, but not in a list.
      const share = Math.min(0.95, Math.sqrt(height / label.getScaledHeight()));
      const [scaleX, scaleY] = [label.scaleX * share, label.scaleY * share];
      label.minScaleLimit *= share;
      label.set({ scaleX, scaleY, width: width / scaleX });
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
