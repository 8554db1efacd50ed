import { Point, type TBBox, type Textbox } from "fabric";
import type { Room } from "../viewport/canvas_viewport_manager";
import { boxAround, type Size } from "./object_geometry";
import type { SceneView } from "./scene_view";

/**
 * A label gives way to its text, so that all of it stays on the page and no tools cover it: where it is alone it takes the
 * whole width, and then its letters get smaller. When the text is shorter again it goes back.
 */
export class LabelGrowth {
  /** A phone's keyboard takes most of it later, but not for long. */
  readonly #room: Room;
  /** That of the whole page, however much of it shows. */
  readonly #roomWidth: number;
  readonly #ownSize: Size;
  #height: number;
  #ownPlace: Partial<Textbox> | undefined;

  constructor(
    readonly label: Textbox,
    private readonly view: SceneView,
  ) {
    this.#room = view.roomForText;
    this.#roomWidth = (this.#room.br.x - this.#room.tl.x) * view.zoomLevel;
    this.#ownSize = { width: label.width, height: label.height };
    this.#height = label.height;
  }

  /** To be called when the text has changed. */
  makeRoom(): void {
    const { label } = this;
    // Most letters begin no new line.
    if (label.height === this.#height && !this.#isTooWide) return;
    if (this.#ownPlace) label.set(this.#ownPlace);
    this.#ownPlace = undefined;
    label.setCoords();
    // Somebody may have put it at the edge, or a frame there that it fills.
    if (label.height > Math.max(this.#ownSize.height, label.minHeight) || this.#isTooWide) this.#fitIn();
    this.#height = label.height;
  }

  /** A label is as wide as its longest word, and Chinese has no spaces. */
  get #isTooWide(): boolean {
    return this.label.getMinWidth() * this.label.scaleX > this.#roomWidth;
  }

  #fitIn(): void {
    const { label, view } = this;
    const { tl, br } = this.#room;
    const { left, top, scaleX, scaleY, minScaleLimit, splitByGrapheme } = label;
    const isTooWide = this.#isTooWide;
    const { width } = isTooWide ? this.#ownSize : label;
    if (isTooWide) {
      label.set({ splitByGrapheme: true, width: (br.x - tl.x) / scaleX });
      label.setCoords();
    }
    const box = boxAround([label]);
    if (!isTooWide && box.top >= tl.y && box.top + box.height <= br.y) return;
    this.#ownPlace = { left, top, width, minScaleLimit, scaleX, scaleY, splitByGrapheme };

    // One that begins low moves up, but not over a title.
    const start = { x: tl.x, y: Math.max(tl.y, Math.min(box.top, (tl.y + br.y) / 2)) };
    if (box.height > br.y - start.y) {
      this.#fill(this.#isAlone(box, start.y) ? br.x - tl.x : label.getScaledWidth(), br.y - start.y);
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
    // Smaller letters make longer lines, too.
    const share = Math.sqrt(Math.min(1, height / label.getScaledHeight()));
    const [scaleX, scaleY] = [label.scaleX * share, label.scaleY * share];
    label.minScaleLimit *= share;
    label.set({ scaleX, scaleY, width: width / scaleX });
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
