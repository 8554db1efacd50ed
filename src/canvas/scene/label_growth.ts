import { Point, type Textbox } from "fabric";
import { boxAround } from "./object_geometry";
import type { SceneView } from "./scene_view";

/**
 * A label gives way to its text, so that all of it stays on the page and no tools cover it: it moves up, then takes the whole
 * width, and then its letters get smaller. When the text is shorter again it goes back.
 */
export class LabelGrowth {
  readonly #heightBefore: number;
  #ownPlace: Partial<Textbox> | undefined;

  constructor(
    readonly label: Textbox,
    private readonly view: SceneView,
  ) {
    this.#heightBefore = label.height;
  }

  /** To be called when the text has changed. */
  makeRoom(): void {
    const { label, view } = this;
    if (this.#ownPlace) label.set(this.#ownPlace);
    this.#ownPlace = undefined;
    // Somebody may have put it at the edge, or a frame there that it fills.
    if (label.height <= Math.max(this.#heightBefore, label.minHeight)) return;
    const { tl, br } = view.roomForText;
    const box = boxAround([label]);
    // What fills a frame grows upwards, too.
    const beginsAbove = label.originY !== "top" && box.top < tl.y;
    const endsBelow = box.top + box.height > br.y;
    if (!beginsAbove && !endsBelow) return;

    const { left, top, width, scaleX, scaleY, minScaleLimit } = label;
    this.#ownPlace = { left, top, width, minScaleLimit, scaleX, scaleY };
    const isTooHigh = box.height > br.y - tl.y;
    // Beside a frame there may be others.
    const isWidened = isTooHigh && box.width < br.x - tl.x && !label.createdFromShortcutToolTypes?.length;
    if (isTooHigh) this.#fill(isWidened ? br.x - tl.x : label.getScaledWidth(), br.y - tl.y);
    const [start, end] = isWidened ? [tl.x, br.x] : [-Infinity, Infinity];
    view.viewport.bringIntoView([label], { tl: { x: start, y: tl.y }, br: { x: end, y: br.y } });
  }

  #fill(width: number, height: number): void {
    const { label } = this;
    label.set({ width: width / label.scaleX });
    // Smaller letters make longer lines, too.
    const share = Math.min(1, Math.sqrt(height / label.getScaledHeight()));
    const [scaleX, scaleY] = [label.scaleX * share, label.scaleY * share];
    label.set({
      minScaleLimit: Math.min(label.minScaleLimit, scaleX, scaleY),
      scaleX,
      scaleY,
      width: width / scaleX,
    });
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
