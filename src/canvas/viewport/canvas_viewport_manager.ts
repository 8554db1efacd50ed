import { Point, Rect, util, type Canvas, type FabricObject, type TMat2D, type XY } from "fabric";
import { FlagSnapshot, type Flags } from "../../core/flags/flags";
import {
  boxAround,
  getBackgroundImage,
  isBackgroundImage,
  isPointOnObject,
  wayInto,
} from "../scene/object_geometry";
import { MAX_ZOOM, MIN_ZOOM, VIEWPORT_ZOOM_LEVELS } from "./zoom_levels";

/** The area of the page, in page units around its centre. */
interface VirtualDimensions {
  top: number;
  left: number;
  right: number;
  bottom: number;
  width: number;
  height: number;
  /** Canvas pixels per page unit when the whole page is shown. */
  zoom: number;
}

export interface CanvasDimensions {
  width: number;
  height: number;
}

/** Who wants to know when another part of the page is shown. */
interface ViewportFollower {
  onZoom(oldZoom: number): void;
  onPan(event: Event | undefined): void;
}

/** Two corners of a part of the page. */
export interface Room {
  tl: XY;
  br: XY;
}

type ViewportPosition = "center" | "top" | "left" | "bottom" | "right";

const NEW_PAGE_SIDE = 1024;
/** Page units. */
const ROUNDING = 0.01;
/** A share of the page's shorter side. As much of a large object is enough to see it and to take hold of it. */
const HOLD = 0.06;

/** Where objects are placed, as shares of the view. */
const POSITIONS: Record<ViewportPosition, XY> = {
  center: { x: 0.5, y: 0.5 },
  top: { x: 0.5, y: 0.25 },
  left: { x: 0.25, y: 0.5 },
  bottom: { x: 0.5, y: 0.75 },
  right: { x: 0.75, y: 0.5 },
};

/**
 * Maps a page to the pixels of its canvas. The page's origin is its centre. An invisible rectangle, the implicit bounds,
 * is saved with the page and keeps its area from one opening to the next.
 */
export class CanvasViewportManager {
  readonly _canvas: Canvas;
  readonly #flags: Flags;
  readonly #follower: ViewportFollower | undefined;
  _virtualDimensions = virtualDimensions(NEW_PAGE_SIDE, NEW_PAGE_SIDE, 1);
  _fullScreenViewportTransform: TMat2D | undefined;
  /** A factor, not a percentage: 1 shows the whole page. */
  zoomPercentage = MIN_ZOOM;

  constructor(canvas: Canvas, flags: Flags = new FlagSnapshot(), follower?: ViewportFollower) {
    this._canvas = canvas;
    this.#follower = follower;
    this.#flags = flags;
  }

  getVirtualDimensions(): VirtualDimensions {
    return this._virtualDimensions;
  }

  /**
   * Where a point of the page lies on a sheet of paper, the size of that: a picture that fills the implicit bounds. What
   * stands beside it makes the page larger, and not the sheet. Elsewhere it is the page's own.
   */
  getSheetAt({ x, y }: XY): VirtualDimensions {
    const page = this._virtualDimensions;
    const { width, height } = this.#implicitBounds?.getBoundingRect() ?? page;
    const sheet = virtualDimensions(width, height, page.zoom);
    const isOnSheet = Math.abs(x) <= sheet.right && Math.abs(y) <= sheet.bottom;
    return isOnSheet && getBackgroundImage(this._canvas, sheet) ? sheet : page;
  }

  getFullScreenViewportTransform(): TMat2D | undefined {
    return this._fullScreenViewportTransform;
  }

  /** Fits the page to the canvas, then zooms in again as far as it was. */
  setViewportToBounds(): void {
    this.#ensureImplicitBounds();
    const { width, height } = this.#measureContent();
    const canvas = this._canvas;
    // A canvas that isn't laid out yet has no size; a scale of 0 could not be undone.
    const scale = Math.min(canvas.width / width, canvas.height / height) || 1;
    const [, , , , x, y] = canvas.viewportTransform;

    this._virtualDimensions = virtualDimensions(width, height, scale);
    this._fullScreenViewportTransform = [scale, 0, 0, scale, canvas.width / 2, canvas.height / 2];
    const view = this.#clamped(scale * this.zoomPercentage, x, y);
    // The library draws the whole page for it.
    if (String(view) !== String(canvas.viewportTransform)) canvas.setViewportTransform(view);
  }

  /** Makes the page as large as what is on it now. */
  recreateImplicitBounds(): void {
    const bounds = this.#implicitBounds;
    if (bounds) this._canvas.remove(bounds);
    this.#ensureImplicitBounds();
  }

  zoomIn(): void {
    this.#zoomBy(1);
  }

  zoomOut(): void {
    this.#zoomBy(-1);
  }

  zoomTo(zoom: number): void {
    const canvas = this._canvas;
    const oldZoom = this.zoomPercentage;
    const newZoom = Math.min(Math.max(zoom, MIN_ZOOM), MAX_ZOOM);
    const scale = (newZoom / oldZoom) * canvas.getZoom();

    const middle = new Point(canvas.width / 2, canvas.height / 2);
    const selected = canvas.getActiveObject();
    const isSelectedShown =
      newZoom > oldZoom &&
      selected !== undefined &&
      this.isObjectInViewport(selected) &&
      !isBackgroundImage(selected, this._virtualDimensions);
    const { x, y } = isSelectedShown ? selected.getCenterPoint() : this.toPage(middle);

    this.zoomPercentage = newZoom;
    canvas.setViewportTransform(this.#clamped(scale, middle.x - x * scale, middle.y - y * scale));
    this.#follower?.onZoom(oldZoom);
  }

  /** Moves the view by canvas pixels. The whole page can't be moved. */
  panBy(dx: number, dy: number, originatingEvent?: Event): void {
    if (this.zoomPercentage <= MIN_ZOOM) return;
    const [scale, , , , x, y] = this._canvas.viewportTransform;
    this._canvas.setViewportTransform(this.#clamped(scale, x + dx, y + dy));
    this.#follower?.onPan(originatingEvent);
  }

  /** The point is one of the canvas, in pixels. */
  toPage(point: XY): Point {
    return new Point(point).transform(util.invertTransform(this._canvas.viewportTransform));
  }

  isObjectInViewport(object: FabricObject): boolean {
    const { left, top, width, height } = object.getBoundingRect();
    const { tl, br } = this._canvas.vptCoords;
    return left + width > tl.x && top + height > tl.y && left < br.x && top < br.y;
  }

  /** The point is one of the canvas, in pixels. */
  centerObjectOnPoint(object: FabricObject, point: XY): void {
    object.setPositionByOrigin(this.toPage(point), "center", "center");
    object.setCoords();
  }

  /** A little off the mark unless it must be exact: objects added one after another would hide each other. */
  positionObjectInViewport(
    object: FabricObject,
    position: ViewportPosition = "center",
    exact = false,
    room: Room = this._canvas.vptCoords,
  ): void {
    const { tl, br } = room;
    const share = POSITIONS[position] ?? { x: 0, y: 0 };
    const offset = (range: number) => (exact ? 0 : (Math.random() * 2 - 1) * range);
    const x = tl.x + (br.x - tl.x) * (share.x + offset(0.1));
    const y = tl.y + (br.y - tl.y) * (share.y + offset(0.05));
    object.setPositionByOrigin(new Point(x, y), "center", "center");
    object.setCoords();
    if (!exact) this.bringIntoView([object], room);
  }

  /** What is let go beyond the page would be gone: enough of it stays, or comes back into the room if there is one. */
  keepWithinReach(object: FabricObject, room?: Room): void {
    // However little of a huge picture the page shows.
    if (isPointOnObject(object, { x: 0, y: 0 })) return;
    const { zoom } = this._virtualDimensions;
    const end = new Point(this._canvas.width, this._canvas.height).scalarDivide(2 * zoom);
    const page = { tl: end.scalarMultiply(-1), br: end };
    const hold = 2 * HOLD * Math.min(end.x, end.y);
    const way = wayInto(page, object, hold);
    if (!way) return;
    const inner = room && {
      tl: new Point(room.tl).scalarAdd(hold),
      br: new Point(room.br).scalarSubtract(hold),
    };
    const { x, y } = (inner && wayInto(inner, object, hold)) ?? way;
    object.set({ left: object.left + x, top: object.top + y });
    object.setCoords();
  }

  /** What is too large gets smaller. Several objects stay as they are to each other. */
  bringIntoView(objects: FabricObject[], { tl, br }: Room = this._canvas.vptCoords): void {
    const { left, top, width, height } = boxAround(objects);
    const fit = Math.min((br.x - tl.x) / width, (br.y - tl.y) / height, 1) || 1;
    const x = Math.min(Math.max(left, tl.x), br.x - width * fit);
    const y = Math.min(Math.max(top, tl.y), br.y - height * fit);
    for (const object of objects) {
      const [scaleX, scaleY] = [object.scaleX * fit, object.scaleY * fit];
      // The library keeps to it, also here.
      object.minScaleLimit = Math.min(object.minScaleLimit, scaleX, scaleY);
      object.set({
        scaleX,
        scaleY,
        left: x + (object.left - left) * fit,
        top: y + (object.top - top) * fit,
      });
      object.setCoords();
    }
  }

  get #implicitBounds(): FabricObject | undefined {
    return this._canvas.getObjects().find((object) => object.kivoraImplicitBounds);
  }

  #ensureImplicitBounds(): void {
    if (this.#implicitBounds) return;
    const isNewPage = this._canvas.isEmpty();
    const size = isNewPage ? { width: NEW_PAGE_SIDE, height: NEW_PAGE_SIDE } : this.#measureContent();
    const { renderOnAddRemove } = this._canvas;
    // It can't be seen: nothing needs to be drawn.
    this._canvas.renderOnAddRemove = false;
    this._canvas.add(
      new Rect({
        ...size,
        kivoraImplicitBounds: true,
        originX: "center",
        originY: "center",
        left: 0,
        top: 0,
        strokeWidth: 0,
        opacity: 0,
        selectable: false,
        evented: false,
        lockMovementX: true,
        lockMovementY: true,
        hoverCursor: this._canvas.defaultCursor,
      }),
    );
    this._canvas.renderOnAddRemove = renderOnAddRemove;
  }

  /** The smallest area around the page's centre that holds its content; with none, the area stays as it is. */
  #measureContent(): CanvasDimensions {
    let [width, height] = [0, 0];
    for (const object of this._canvas.getObjects()) {
      // An object that is being dragged is free of the page, and must not stretch it.
      if (object.kivoraIsUnclipped) continue;
      const rect = object.getClippedBoundingRect();
      if (this.#flags.isOn("unexpected-canvas-resizing-bug-fixes") && (rect.width <= 0 || rect.height <= 0))
        continue;
      width = Math.max(width, -2 * rect.left, 2 * (rect.left + rect.width));
      height = Math.max(height, -2 * rect.top, 2 * (rect.top + rect.height));
    }
    const isUsable = width > 0 && height > 0 && Number.isFinite(width * height);
    const last = this._virtualDimensions;
    // Saving rounds a little, for which the page needn't be drawn anew.
    const isSame = Math.abs(width - last.width) + Math.abs(height - last.height) < ROUNDING;
    return isUsable && !isSame ? { width, height } : last;
  }

  #zoomBy(steps: 1 | -1): void {
    const level = VIEWPORT_ZOOM_LEVELS.indexOf(this.zoomPercentage) + steps;
    this.zoomTo(VIEWPORT_ZOOM_LEVELS[Math.min(Math.max(level, 0), VIEWPORT_ZOOM_LEVELS.length - 1)]);
  }

  /** Keeps the page over the whole view; at level 1 that centres it. */
  #clamped(scale: number, x: number, y: number): TMat2D {
    const within = (value: number, side: number) => {
      const end = (side * this.zoomPercentage) / 2;
      return Math.min(Math.max(value, side - end), end);
    };
    return [scale, 0, 0, scale, within(x, this._canvas.width), within(y, this._canvas.height)];
  }
}

function virtualDimensions(width: number, height: number, zoom: number): VirtualDimensions {
  return { top: -height / 2, left: -width / 2, right: width / 2, bottom: height / 2, width, height, zoom };
}
