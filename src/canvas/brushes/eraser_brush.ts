import {
  BaseBrush,
  Group,
  Path,
  Point,
  util,
  type Canvas,
  type FabricObject,
  type TBrushEventData,
  type TSimplePathData,
} from "fabric";
import { KIVORA_GROUP_TYPE } from "../page_format/group_types";
import { clipGroupOf, makeClipGroup } from "../scene/clip_group";
import { roundPath } from "./round_path";

/** What one stroke of the eraser takes from one object. */
interface Erasure {
  /** In the space of the object. The eraser may leave the object and come back. */
  lines: Point[][];
  /** How many points the stroke had when the object was last touched. */
  lastPoint: number;
  path: Path;
}

/** Page units: closer points don't make the stroke smoother. */
const MIN_DISTANCE = 5;

/** Takes away parts of drawings: its strokes become inverted clip paths of what they cross. */
export class EraserBrush extends BaseBrush {
  #points: Point[] = [];
  #erasures = new Map<FabricObject, Erasure>();

  constructor(canvas: Canvas) {
    super(canvas);
    this.color = "#000000";
  }

  /** Shows only in what it erases. */
  override _render(): void {}

  override onMouseDown(pointer: Point, event: TBrushEventData): void {
    this.#points = [];
    this.#erasures.clear();
    this.#addPoint(pointer);
    // The first point counts twice, so that a tap erases a dot.
    this.onMouseMove(pointer, event);
  }

  override onMouseMove(pointer: Point, { e }: TBrushEventData): void {
    if (this.canvas._isMainEvent(e)) this.#addPoint(pointer);
  }

  override onMouseUp({ e }: TBrushEventData): boolean {
    if (!this.canvas._isMainEvent(e)) return true;
    for (const [object, erasure] of this.#erasures) {
      this.#replacePath(object, erasure);
      object.set({ dirty: true });
    }
    this.#erasures.clear();
    this.canvas.requestRenderAll();
    this.canvas.fire("kivora_eraser:erase", undefined);
    return false;
  }

  /** Gives back what the stroke has taken so far. */
  cancel(): void {
    for (const [object, { path }] of this.#erasures) {
      removeErasure(object, path);
      object.set({ dirty: true });
    }
    this.#erasures.clear();
    this.canvas.requestRenderAll();
  }

  #addPoint(point: Point): void {
    const previous = this.#points.at(-1);
    if (previous && this.#points.length > 1 && point.distanceFrom(previous) < MIN_DISTANCE) return;
    this.#points.push(point);
    if (!previous) return;
    for (const object of this.#objectsBetween(previous, point)) this.#erase(object, previous, point);
  }

  #objectsBetween(from: Point, to: Point): FabricObject[] {
    const topLeft = from.min(to).scalarSubtract(this.width);
    const bottomRight = from.max(to).scalarAdd(this.width);
    return this.canvas.getObjects().filter((object) => {
      if (!object.erasable) return false;
      const { left, top, width, height } = object.getBoundingRect();
      return (
        left <= bottomRight.x &&
        left + width >= topLeft.x &&
        top <= bottomRight.y &&
        top + height >= topLeft.y
      );
    });
  }

  #erase(object: FabricObject, from: Point, to: Point): void {
    const intoObject = util.invertTransform(object.calcTransformMatrix());
    const [start, end] = [from.transform(intoObject), to.transform(intoObject)];
    const erasure = this.#erasures.get(object) ?? { lines: [], lastPoint: 0, path: this.#makePath([]) };
    if (erasure.lastPoint < this.#points.length - 1) erasure.lines.push([start]);
    erasure.lines.at(-1)!.push(end);
    erasure.lastPoint = this.#points.length;

    if (!this.#erasures.has(object)) {
      this.#erasures.set(object, erasure);
      this.canvas.shouldStartNewDrawingLayer = true;
      this.#replacePath(object, erasure);
      object.set({ dirty: true });
    } else if (!this.#eraseFromCache(object, start, end)) {
      this.#replacePath(object, erasure);
      object.set({ dirty: true });
    }
    this.canvas.requestRenderAll();
  }

  /** Rubs out the line in the picture that is there: to draw a thousand strokes again at each move would take long. */
  #eraseFromCache(object: FabricObject, start: Point, end: Point): boolean {
    const context = object._cacheContext;
    if (!context || object.dirty) return false;
    context.save();
    this._setBrushStyles(context);
    context.globalCompositeOperation = "destination-out";
    context.beginPath();
    context.moveTo(start.x, start.y);
    context.lineTo(end.x, end.y);
    context.stroke();
    context.restore();
    return true;
  }

  #replacePath(object: FabricObject, erasure: Erasure): void {
    const group = eraserGroupOf(object);
    group.remove(erasure.path);
    const pathData = erasure.lines.flatMap((line) => util.getSmoothPathFromPoints(line, this.width / 1000));
    erasure.path = this.#makePath(pathData);
    group.add(erasure.path);
  }

  #makePath(pathData: TSimplePathData): Path {
    return new Path(roundPath(pathData), {
      fill: null,
      stroke: this.color,
      strokeWidth: this.width,
      strokeLineCap: this.strokeLineCap,
      strokeMiterLimit: this.strokeMiterLimit,
      strokeLineJoin: this.strokeLineJoin,
      strokeDashArray: this.strokeDashArray,
      inverted: false,
    });
  }
}

/** Where the object keeps the strokes of the eraser. */
function eraserGroupOf(object: FabricObject): Group {
  const clipGroup = clipGroupOf(object);
  const existing = clipGroup?.getObjects().find((part) => part.kivoraGroupType === KIVORA_GROUP_TYPE.ERASER);
  if (existing) return existing as Group;
  const eraser = makeClipGroup(KIVORA_GROUP_TYPE.ERASER);
  eraser.set({ inverted: true, objectCaching: true });
  if (clipGroup) clipGroup.add(eraser);
  else object.set({ clipPath: makeClipGroup(KIVORA_GROUP_TYPE.ERASER_CONTAINER, eraser) });
  return eraser;
}

function removeErasure(object: FabricObject, path: Path): void {
  const eraser = eraserGroupOf(object);
  eraser.remove(path);
  if (!eraser.isEmpty()) return;
  const clipGroup = object.clipPath as Group;
  clipGroup.remove(eraser);
  if (clipGroup.isEmpty()) object.set({ clipPath: undefined });
}
