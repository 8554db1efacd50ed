import { FabricObject, Group, config, type StaticCanvas, type TCacheCanvasDimensions } from "fabric";
import { isDrawingLayer, isLabel } from "../objects/object_types";
import { KIVORA_GROUP_TYPE } from "../page_format/group_types";
import { extendMethod } from "./extend_method";

/** How the engine saves memory. The first canvas of the page decides. */
export interface PerformanceSettings {
  /** Keeps off-screen pictures small: phones close pages that hold too many. */
  minimizeCacheCanvasMemory: boolean;
  /** With more labels than that on a page, none has an off-screen picture. */
  maxNumberOfCachedLabels?: number;
  /** Pixels, while memory is being saved. */
  maxCacheCanvasSideLength?: number;
}

const FEW_LABELS = 25;
const FEW_STROKES = 20;
/** Pixels. With the library's limit, a drawing that fills a sharp screen would blur as soon as something is erased. */
const LARGEST_PICTURE = 8_000_000;

export function registerMaxCacheCanvasSizes(settings: PerformanceSettings): void {
  if (settings.minimizeCacheCanvasMemory) {
    config.configure({ minCacheSideLimit: 32, maxCacheSideLimit: settings.maxCacheCanvasSideLength ?? 1024 });
  } else {
    config.configure({ perfLimitSizeTotal: LARGEST_PICTURE });
  }
}

/**
 * The library keeps a picture of every object, which costs far more than drawing a plain one again. Only what is slow to
 * draw keeps one, and what can't do without, such as an object that is clipped.
 */
export function customObjectShouldCache({ maxNumberOfCachedLabels = FEW_LABELS }: PerformanceSettings): void {
  extendMethod(
    FabricObject,
    "shouldCache",
    (original) =>
      function (this: FabricObject) {
        if (isSlowToDraw(this, maxNumberOfCachedLabels)) return original.call(this);
        return (this.ownCaching = this.needsItsOwnCache());
      },
  );
}

/** Makes room for the glow of strokes, which reaches beyond them. */
export function customGroupGetCacheCanvasDimensions(): void {
  extendMethod(
    Group,
    "_getCacheCanvasDimensions",
    (original) =>
      function (this: Group) {
        const dimensions = original.call(this) as TCacheCanvasDimensions;
        if (isDrawingLayer(this)) {
          const glow = 4 * Math.max(0, ...this.getObjects().map(({ shadow }) => shadow?.blur ?? 0));
          dimensions.width += Math.ceil(glow * dimensions.zoomX);
          dimensions.height += Math.ceil(glow * dimensions.zoomY);
        }
        return dimensions;
      },
  );
}

/** A small picture of the page is made of what is there. Else each object would be drawn for it, and once more after it. */
export function keepCachesForThumbnails(): void {
  extendMethod(
    FabricObject,
    "isCacheDirty",
    (original) =>
      function (this: FabricObject, skipCanvas?: boolean) {
        const isGoodEnough =
          this.canvas?.isDrawingThumbnail &&
          this._cacheCanvas &&
          !this.dirty &&
          !this.clipPath?.absolutePositioned;
        return !isGoodEnough && (original.call(this, skipCanvas) as boolean);
      },
  );
}

/** Browsers free the memory of a canvas late, but at once when it has no size. */
export function releaseCaches(canvas: StaticCanvas): void {
  canvas.forEachObject(releaseCache);
}

export function releaseCache(object: FabricObject): void {
  if (object instanceof Group) object.forEachObject(releaseCache);
  else if (object.clipPath) releaseCache(object.clipPath as FabricObject);
  if (!object._cacheCanvas) return;
  object._cacheCanvas.width = object._cacheCanvas.height = 0;
  object._removeCacheCanvas();
}

function isSlowToDraw(object: FabricObject, mostLabels: number): boolean {
  if (isLabel(object)) return (object.canvas?.kivoraNumberOfLabels ?? 0) <= mostLabels;
  if (!(object instanceof Group)) return false;
  if (isDrawingLayer(object)) return object.size() > FEW_STROKES;
  return object.kivoraGroupType !== KIVORA_GROUP_TYPE.SHAPE || Boolean(object.kivoraIsComplexShape);
}
