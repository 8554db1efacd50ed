import {
  Canvas,
  Point,
  util,
  type FabricObject,
  type TBBox,
  type TPointerEvent,
  type Transform,
  type XY,
} from "fabric";
import { whenIdle } from "../../core/utils/when_idle";
import { EraserBrush } from "../brushes/eraser_brush";
import { objectIsActionable } from "../objects/lock_status";
import { doBoxesOverlap, isPointOnObject, isSheetText, paintedBox } from "./object_geometry";
import { StrokeBackgrounds } from "./stroke_backgrounds";

type FoundTargets = ReturnType<Canvas["findTarget"]>;

/** Page units. A smaller drag of a locked object isn't worth a notice. */
const SIGNIFICANT_DRAG = 30;

/** Screen pixels. A hand that rests on the glass moves a little. */
const REST = 15;

/** The live canvas of a page: one finger draws, the selected object is easy to catch, and locks are told of. */
export class KivoraCanvas extends Canvas {
  /** The hand then rests on the page. Both pointers are the first of their kind, and to the library both would count. */
  #isPenDown = false;
  /** The finger that draws. Others may rest on the canvas, also from before. */
  #drawer: { pointerId: number; x: number; y: number; rests: boolean } | undefined;

  readonly #strokeBackgrounds = new StrokeBackgrounds(this);

  /** A mouse hits the line that it points at. A finger may also hit the words above or below. */
  #isExact = false;

  /** Where it lies in the window. */
  #box: DOMRect | undefined;

  constructor(options: ConstructorParameters<typeof Canvas>[1]) {
    // The library makes its own elements: React may mount a component twice.
    super(undefined, {
      // A finger's own events tell when it is lifted. Touch events would tell of the last one only.
      enablePointerEvents: true,
      // Shift neither stretches nor selects more.
      uniScaleKey: null,
      ...options,
    });
    // To the library only a button is released, and a touch that the system takes away has none.
    this.upperCanvasEl.addEventListener("pointercancel", (event) => {
      const { pointerId, pointerType, isPrimary, clientX, clientY } = event;
      this._onMouseUp(new PointerEvent("pointerup", { pointerId, pointerType, isPrimary, clientX, clientY }));
    });
    whenIdle(() => {
      // Then there is room already, with a stroke or a cursor in it.
      if (this.disposed || this._isCurrentlyDrawing || this.contextTopDirty) return;
      this.clearContext(this.contextTop);
    });
  }

  /**
   * A page opens with nothing above it. Browsers take a while to make room for that, which waits for a quiet moment, but
   * not for the first stroke.
   */
  override renderTopLayer(context: CanvasRenderingContext2D): void {
    if (this._isCurrentlyDrawing || this._groupSelector) super.renderTopLayer(context);
  }

  get isCurrentlyDrawing(): boolean {
    return this._isCurrentlyDrawing;
  }

  /** The finger may still rest on the page when another tool is taken, or when a picture comes that is selected. */
  finishStroke(): void {
    if (!this._isCurrentlyDrawing) return;
    this._isCurrentlyDrawing = false;
    this.#drawer = undefined;
    const e = new PointerEvent("pointerup", { isPrimary: true });
    this.freeDrawingBrush?.onMouseUp({ e, pointer: this.getScenePoint(e) });
  }

  /** Forgets a stroke that isn't finished. */
  cancelStroke(): void {
    if (!this._isCurrentlyDrawing) return;
    this._isCurrentlyDrawing = false;
    this.#drawer = undefined;
    if (this.freeDrawingBrush instanceof EraserBrush) this.freeDrawingBrush.cancel();
    this.clearContext(this.contextTop);
  }

  get isRenderRequested(): boolean {
    return Boolean(this.nextRenderHandle);
  }

  /** As it is now, and without the handles of a selected object. */
  get showsOnlyThePage(): boolean {
    return !this.isRenderRequested && !this._activeObject;
  }

  /** For a new stroke, which nothing covers: no other object needs to be drawn again. */
  renderOnTop(object: FabricObject): void {
    if (this.isRenderRequested) return;
    this.#strokeBackgrounds.keep(object);
    const context = this.getContext();
    context.save();
    context.transform(...this.viewportTransform);
    object.render(context);
    context.restore();
    this.fire("after:render", { ctx: context });
  }

  /** Shows the page without these strokes, if they were drawn last. */
  uncover(strokes: FabricObject[]): boolean {
    if (!this.#strokeBackgrounds.uncover(strokes)) return false;
    this.fire("after:render", { ctx: this.getContext() });
    return true;
  }

  override renderCanvas(context: CanvasRenderingContext2D, objects: FabricObject[]): void {
    // Else it is a picture of the page.
    if (context === this.getContext()) this.#strokeBackgrounds.forget();
    super.renderCanvas(context, objects);
  }

  override destroy(): void {
    this.#strokeBackgrounds.forget();
    super.destroy();
  }

  /** Draws parts of the page anew: to draw a thousand objects for one of them takes too long. */
  renderParts(parts: TBBox[]): void {
    const context = this.getContext();
    const [zoom, , , , x, y] = this.viewportTransform;
    const scale = this.getRetinaScaling();
    // Between two pixels of the screen the edge of a part would be seen.
    const start = (length: number) => Math.floor(length * scale - 1) / scale;
    const end = (length: number) => Math.ceil(length * scale + 1) / scale;
    context.save();
    context.beginPath();
    for (const { left, top, width, height } of parts) {
      const corner = { x: start(left * zoom + x), y: start(top * zoom + y) };
      context.rect(
        corner.x,
        corner.y,
        end((left + width) * zoom + x) - corner.x,
        end((top + height) * zoom + y) - corner.y,
      );
    }
    context.clip();
    this._objectsToRender = this._objects.filter((object) =>
      paintedBox(object).some((box) => parts.some((part) => doBoxesOverlap(part, box))),
    );
    this.renderAll();
    this._objectsToRender = undefined;
    context.restore();
  }

  /** It stays where it is during a stroke, which would wait for the browser's answer at each move. */
  override _getPointerImpl(event: TPointerEvent, fromViewport = false): Point {
    if (!this._isCurrentlyDrawing || !this.#box) this.#box = this.upperCanvasEl.getBoundingClientRect();
    const { left, top, width } = this.#box;
    const { clientX, clientY } = event as PointerEvent;
    const point = new Point(clientX - left, clientY - top).scalarMultiply(this.width / (width || this.width));
    return fromViewport ? point : point.transform(util.invertTransform(this.viewportTransform));
  }

  /** Looking through a thousand objects at each move would hold up the stroke. */
  override findTarget(event: TPointerEvent): FoundTargets {
    // A double click doesn't tell, and follows its press.
    if ("pointerType" in event) this.#isExact = event.pointerType === "mouse";
    return this._isCurrentlyDrawing ? { subTargets: [], currentSubTargets: [] } : super.findTarget(event);
  }

  /** Two taps mean the line that they point at, too. */
  findExactly(doubleClick: TPointerEvent): FabricObject | undefined {
    this.#isExact = true;
    this._cacheTransformEventData(doubleClick);
    return this.findTarget(doubleClick).target;
  }

  /** The selected object is caught beyond its outline too. */
  override _checkTarget(object: FabricObject, point: Point): boolean {
    const isSelected = object !== undefined && object === this._activeObject;
    // On a worksheet the next line may begin right below an answer.
    const isPointedAt = this.#isExact && isSheetText(object);
    const isCaught =
      (isSelected || isPointedAt) && object.visible && object.evented
        ? isPointOnObject(object, point)
        : super._checkTarget(object, point);
    return isCaught && (this.#isExact || !this.findOtherAnswer(object, point));
  }

  /** On a worksheet answers stand close together. Above and below one a finger means the other that it lies on. */
  findOtherAnswer(answer: FabricObject, point: Point): FabricObject | undefined {
    if (!isSheetText(answer) || isPointOnObject(answer, point, { beside: true })) return undefined;
    return this._objects.findLast(
      (other) => other !== answer && isSheetText(other) && isPointOnObject(other, point),
    );
  }

  override _onMouseDown(event: TPointerEvent): void {
    if (this.#isRestingHand(event)) return;
    if (isPen(event)) {
      this.#isPenDown = true;
      // What the hand has begun when it came first.
      this.#endRest();
      this.finishStroke();
      if (this._currentTransform) this.endCurrentTransform(event);
    }
    super._onMouseDown(event);
  }

  override _onMouseMove(event: TPointerEvent): void {
    if (!this.#isRestingHand(event)) super._onMouseMove(event);
  }

  override _onMouseUp(event: TPointerEvent): void {
    if (this.#isRestingHand(event)) return;
    if (isPen(event)) this.#isPenDown = false;
    super._onMouseUp(event);
    if (this.#drawer && this._isMainEvent(event)) this.#drawer = undefined;
  }

  /** To the library the first finger counts, whatever it does. */
  override _isMainEvent(event: TPointerEvent): boolean {
    if (this.#drawer && "pointerId" in event) return event.pointerId === this.#drawer.pointerId;
    return super._isMainEvent(event);
  }

  /** What a hand has begun that only lies there. */
  #endRest(): void {
    if (this.#drawer?.rests) this.cancelStroke();
  }

  #isRestingHand(event: TPointerEvent): boolean {
    return this.#isPenDown && !isPen(event);
  }

  override _onMouseDownInDrawingMode(event: TPointerEvent): void {
    const startsElsewhere = this._playVideoTarget || this._clickShortcutTarget;
    if (startsElsewhere) return;
    this.#endRest();
    if (this._isCurrentlyDrawing) return;
    const { pointerId, clientX: x, clientY: y } = event as PointerEvent;
    this.#drawer = { pointerId, x, y, rests: true };
    super._onMouseDownInDrawingMode(event);
  }

  override _onMouseMoveInDrawingMode(event: TPointerEvent): void {
    // Other fingers rest on the canvas.
    if (this._isCurrentlyDrawing && !this._isMainEvent(event)) return;
    if (this.#drawer?.rests) this.#drawer.rests = isNear(this.#drawer, event as PointerEvent);
    super._onMouseMoveInDrawingMode(event);
  }

  override _performTransformAction(event: TPointerEvent, transform: Transform, pointer: Point): void {
    const { target, action = "drag", offsetX, offsetY } = transform;
    if (!objectIsActionable(target)) {
      const distance = Math.max(
        Math.abs(pointer.x - offsetX - target.left),
        Math.abs(pointer.y - offsetY - target.top),
      );
      const isSignificant = action !== "drag" || distance > SIGNIFICANT_DRAG;
      this.fire("kivoraLock:editBlocked", { target, action, isSignificant });
    }
    super._performTransformAction(event, transform, pointer);
  }
}

function isNear({ x, y }: XY, { clientX, clientY }: PointerEvent): boolean {
  return Math.hypot(clientX - x, clientY - y) < REST;
}

function isPen(event: TPointerEvent): boolean {
  return "pointerType" in event && event.pointerType === "pen";
}
