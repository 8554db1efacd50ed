import {
  Group,
  Path,
  Point,
  Textbox,
  util,
  type Canvas,
  type FabricObject,
  type StaticCanvas,
  type TBBox,
  type Transform,
  type XY,
} from "fabric";
import { objectIsMovable } from "../objects/lock_status";
import { isDrawingLayer, isLabel, isPictureOrVideo, isResponseFrame, isShape } from "../objects/object_types";
import { StylePreset } from "../styles/style_preset";

export interface Size {
  width: number;
  height: number;
}

export interface Area extends Size, XY {}

export interface Side {
  p1: XY;
  p2: XY;
  mid: XY;
  side: "bottom" | "right" | "top" | "left";
}

type ControlCoords = Record<"tl" | "tr" | "bl" | "br" | "mt" | "mb" | "ml" | "mr", XY>;

/** Screen pixels that the active object is caught beyond its outline. */
const ACTIVE_OBJECT_HIT_MARGIN = 15;

const FILLS_WITHIN = 10;
/** Screen pixels from the middle of a handle to the end of its shadow. */
const HANDLE_REACH = 30;
/** Screen pixels: whoever clicks moves a little. */
const CLICK_TOLERANCE = 10;

/** Small objects have room around them, or their handles would hide them. */
const SMALL = 100;
const MOST_PADDING = 50;

/** A text that somebody has written on a worksheet. Its letters are often small, and others stand close to it. */
export function isSheetText(object: FabricObject): object is Textbox {
  return object instanceof Textbox && Boolean(object.ownScale);
}

/** The distance, in screen pixels, of the selection frame from the object. */
export function selectionPadding(object: FabricObject): number {
  // A text on a worksheet has small letters on a phone, and a finger has to find it between its handles.
  const [scale, part] = isSheetText(object) ? [object.canvas?.getZoom() ?? 1, 2] : [1, 4];
  const size = scale * Math.min(object.getScaledWidth(), object.getScaledHeight());
  return size < SMALL ? Math.min(Math.round((SMALL - size) / part), MOST_PADDING) : 0;
}

/** Whether an object fills the page. */
export function isBackgroundImage(object: FabricObject | null | undefined, page: Size): boolean {
  if (!object) return false;
  const { width, height } = object.getClippedBoundingRect();
  return Math.abs(width - page.width) <= FILLS_WITHIN && Math.abs(height - page.height) <= FILLS_WITHIN;
}

/** The largest picture or video, when it fills the page. */
export function getBackgroundImage(canvas: StaticCanvas, page: Size): FabricObject | null {
  let largest: FabricObject | null = null;
  let size = { width: 0, height: 0 };
  for (const object of canvas.getObjects().filter(isPictureOrVideo)) {
    const bounds = object.getClippedBoundingRect();
    if (bounds.width > size.width && bounds.height > size.height) {
      largest = object;
      size = bounds;
    }
  }
  return isBackgroundImage(largest, page) ? largest : null;
}

/** Whether an object reaches from edge to edge of the view, in one direction at least. */
export function isObjectFitToCanvas(
  object: FabricObject,
  canvasSize: Size,
  zoom: number,
  margin: Size = { width: FILLS_WITHIN, height: FILLS_WITHIN },
): boolean {
  const { width, height } = object.getClippedBoundingRect();
  return (
    canvasSize.width / zoom - width <= margin.width || canvasSize.height / zoom - height <= margin.height
  );
}

/** A point outside a side of an object: `distance` away from the middle of the side and moved `along` it. */
export function getMidHandlePosition(p1: XY, p2: XY, distance: number, along = 0): XY & { angle: number } {
  const slope = (p2.y - p1.y) / (p2.x - p1.x);
  const side = Math.atan(slope);
  const normal = Math.atan(-1 / slope) + (p1.y <= p2.y ? Math.PI : 0);
  return {
    x: (p1.x + p2.x) / 2 + distance * Math.cos(normal) + along * Math.cos(side),
    y: (p1.y + p2.y) / 2 + distance * Math.sin(normal) + along * Math.sin(side),
    angle: normal - Math.PI / 2,
  };
}

export function getSortedSides(
  { tl, tr, bl, br, mt, mb, ml, mr }: ControlCoords,
  key: (side: Side) => number,
): Side[] {
  const sides: Side[] = [
    { p1: bl, p2: br, mid: mb, side: "bottom" },
    { p1: br, p2: tr, mid: mr, side: "right" },
    { p1: tr, p2: tl, mid: mt, side: "top" },
    { p1: tl, p2: bl, mid: ml, side: "left" },
  ];
  return sides.sort((a, b) => key(a) - key(b));
}

/** Whether points given by their coordinates all lie beyond one edge of an area. */
export function isObjectOutsideViewport(xs: number[], ys: number[], viewport: Area, margin = 0): boolean {
  return (
    Math.min(...xs) > viewport.x + viewport.width ||
    Math.max(...ys) < viewport.y ||
    Math.max(...xs) - margin / 2 < viewport.x ||
    Math.min(...ys) > viewport.y + viewport.height
  );
}

/** Works for saved records too. */
export function isObjectSelectable(
  object: { type?: string; selectable?: unknown; kivoraLockStatus?: string },
  { includeLocked = false }: { includeLocked?: boolean } = {},
): boolean {
  if (isResponseFrame(object)) return true;
  return (
    Boolean(object.selectable) &&
    (isLabel(object) || isPictureOrVideo(object) || isShape(object)) &&
    (includeLocked || objectIsMovable(object))
  );
}

/** The box of an object on the canvas, in pixels and before it is turned, with its selection padding. */
export function getScaledDimensions(object: FabricObject): Area & { angle: number } {
  const zoom = object.canvas?.getZoom() ?? 1;
  const width = object.getScaledWidth() * zoom + 2 * object.padding;
  const height = object.getScaledHeight() * zoom + 2 * object.padding;
  const center = object.getCenterPoint().transform(object.getViewportTransform());
  return { x: center.x - width / 2, y: center.y - height / 2, width, height, angle: object.angle };
}

/** The part of the page that an object may paint; none for one that isn't seen. */
export function paintedBox(object: FabricObject): TBBox[] {
  if (!object.opacity) return [];
  const box = object.getBoundingRect();
  // Only lines stay within their boxes: letters reach beyond them.
  const overhang =
    object instanceof Path || isDrawingLayer(object) ? 0 : 0.1 * Math.max(box.width, box.height);
  return [grownBox(box, overhang + glowOf(object))];
}

/** How far it may reach beyond the object. */
export function glowOf(object: FabricObject): number {
  // Asked for each of a thousand objects: most make no list.
  if (object instanceof Group) return Math.max(0, ...object.getObjects().map(glowOf));
  return object.shadow ? 2 * object.shadow.blur : 0;
}

/** The part of the page that the selection of an object may paint. */
export function handlesBox(object: FabricObject): TBBox {
  const toPage = util.invertTransform(object.getViewportTransform());
  const handles = Object.values(object.oCoords).map((handle) => new Point(handle).transform(toPage));
  return grownBox(util.makeBoundingBoxFromPoints(handles), HANDLE_REACH * toPage[0]);
}

function grownBox({ left, top, width, height }: TBBox, by: number): TBBox {
  return { left: left - by, top: top - by, width: width + 2 * by, height: height + 2 * by };
}

export function boxAround(objects: FabricObject[]): TBBox {
  return util.makeBoundingBoxFromPoints(objects.flatMap((object) => object.getCoords()));
}

export function doBoxesOverlap(a: TBBox, b: TBBox): boolean {
  return (
    a.left < b.left + b.width &&
    b.left < a.left + a.width &&
    a.top < b.top + b.height &&
    b.top < a.top + a.height
  );
}

/** Whether a press that ended was a click: the object stayed where it was, and as it was. */
export function isClick({
  target,
  transform,
  zoom,
}: {
  target?: FabricObject | null;
  transform?: Transform | null;
  zoom?: number;
}): boolean {
  if (!target || !zoom) return false;
  if ((target.canvas as Canvas | undefined)?.isDrawingMode) return !target.isMoving;
  if (!transform) return false;
  const { angle, scaleX, scaleY, left, top } = transform.original;
  return (
    angle === target.angle &&
    scaleX === target.scaleX &&
    scaleY === target.scaleY &&
    Math.abs(target.left - left) * zoom <= CLICK_TOLERANCE &&
    Math.abs(target.top - top) * zoom <= CLICK_TOLERANCE
  );
}

/** Whether a page point lies on the object. The active one is caught beyond its outline too, or only `beside` it. */
export function isPointOnObject(object: FabricObject, point: XY, { beside = false } = {}): boolean {
  const { canvas } = object;
  const isActive = canvas !== undefined && canvas.getActiveObject?.() === object;
  const margin = isActive ? ACTIVE_OBJECT_HIT_MARGIN / canvas.getZoom() : 0;
  const { x: width, y: height } = object._getTransformedDimensions();
  const center = object.getCenterPoint();
  const turn = (object.getTotalAngle() * -Math.PI) / 180;
  const [x, y] = [point.x - center.x, point.y - center.y];
  return (
    Math.abs(x * Math.cos(turn) - y * Math.sin(turn)) <= width / 2 + margin &&
    Math.abs(x * Math.sin(turn) + y * Math.cos(turn)) <= height / 2 + (beside ? 0 : margin)
  );
}

/**
 * How far an object has to move so that enough of it lies in an area; nothing if it does. Its corners don't count: of a star or
 * a cut-out picture they show nothing.
 */
export function wayInto({ tl, br }: { tl: XY; br: XY }, object: FabricObject, hold: number): XY | undefined {
  const center = object.getCenterPoint();
  const turn = (object.getTotalAngle() * Math.PI) / 180;
  const { x: width, y: height } = seenSize(object);
  const arm = (side: number) => Math.max(side / 2 - hold, side / 8, Number.EPSILON);
  const [x, y] = [arm(width), arm(height)];
  const toArea = (point: Point) => point.max(tl).min(br).subtract(point);

  const way = toArea(center);
  const own = way.rotate(-turn);
  const share = 1 - 1 / (Math.abs(own.x) / x + Math.abs(own.y) / y);
  if (share <= 0) return undefined;
  // One end of a turned line may lie there, far from its middle.
  const ends = [new Point(x, 0), new Point(-x, 0), new Point(0, y), new Point(0, -y)];
  const ways = ends.map((end) => toArea(end.rotate(turn).add(center)));
  const length = (one: Point) => Math.hypot(one.x, one.y);
  const shortest = ways.reduce(
    (one, other) => (length(other) < length(one) ? other : one),
    way.scalarMultiply(share),
  );
  return length(shortest) > 0 ? shortest : undefined;
}

/** Beside the words of a plain label there is nothing to be seen. */
function seenSize(object: FabricObject): XY {
  const size = object._getTransformedDimensions();
  if (!(object instanceof Textbox) || object.textAlign !== "center") return size;
  const isPlain = StylePreset.fromFabricObject(object).getPattern() === "plain";
  return isPlain ? { x: object.calcTextWidth() * object.scaleX, y: size.y } : size;
}

/** Whether the centre of the second object lies on the first. */
export function doObjectsOverlap(object: FabricObject, other: FabricObject): boolean {
  return isPointOnObject(object, other.getCenterPoint());
}
