import { FabricObject, Group, LayoutManager, util, type DrawContext, type TBBox } from "fabric";
import { isClipGroup } from "./clip_group";
import { extendMethod } from "./extend_method";

/**
 * Clip paths made of several parts: the edges of the page, and what the eraser took away. The library draws such a group
 * as one shape and overlooks that some of its parts are inverted. Here each part clips for itself.
 */
export function addBetterClipping(): void {
  extendMethod(
    FabricObject,
    "_drawClipPath",
    (original) =>
      function (this: FabricObject, context: CanvasRenderingContext2D, clipPath, drawing: DrawContext) {
        if (!isClipGroup(clipPath)) return original.call(this, context, clipPath, drawing);
        for (const part of clipPath.getObjects()) {
          if (part.inverted || (leavesOf(part).length === 1 && !part.clipPath)) {
            clipWith(context, this, part);
          } else {
            const parentClipPaths = [...(drawing.parentClipPaths as FabricObject[])];
            original.call(this, context, part, { ...drawing, parentClipPaths });
          }
        }
      },
  );

  // A drawing grows with its strokes. What was erased moves along with them, and the page's edges stay.
  extendMethod(
    LayoutManager,
    "layoutObject",
    (original) =>
      function (this: LayoutManager, context, layout, object: FabricObject) {
        const parts = isClipGroup(object) ? object.getObjects().filter(isRelative) : [object];
        for (const part of parts) original.call(this, context, layout, part);
      },
  );

  // A group with an offset shadow inside isn't cached, and the library can clip only what is.
  extendMethod(
    Group,
    "shouldCache",
    (original) =>
      function (this: Group) {
        return original.call(this) || (this.ownCaching = Boolean(this.clipPath));
      },
  );
}

const isRelative = (part: FabricObject) => !part.absolutePositioned;

/** By the corners of an object, which the library replaces whenever it moves. */
const boxes = new WeakMap<object, TBBox>();

/** Works out each bounding box once, and reduces it to what a clip path leaves of it. */
export function addBetterBounds(): void {
  extendMethod(
    FabricObject,
    "getBoundingRect",
    (original) =>
      function (this: FabricObject) {
        const known = !this.group && this.aCoords && boxes.get(this.aCoords);
        if (known) return known;
        const box = original.call(this) as TBBox;
        if (!this.group) boxes.set(this.aCoords, box);
        return box;
      },
  );
  FabricObject.prototype.getClippedBoundingRect = function () {
    const area = clipArea(this);
    const bounds = this.getBoundingRect();
    return area ? intersection(bounds, area) : bounds;
  };
}

function leavesOf(part: FabricObject): FabricObject[] {
  return part instanceof Group ? part.getObjects().flatMap(leavesOf) : [part];
}

/** Draws right onto the object's picture: the library would make a canvas of the same size for each part. */
function clipWith(context: CanvasRenderingContext2D, object: FabricObject, part: FabricObject): void {
  for (const leaf of leavesOf(part)) {
    context.save();
    if (part.absolutePositioned) context.transform(...util.invertTransform(object.calcTransformMatrix()));
    context.transform(...leaf.calcTransformMatrix());
    context.globalCompositeOperation = part.inverted ? "destination-out" : "destination-in";
    leaf.drawObject(context, false, {});
    context.restore();
  }
}

function clipArea(object: FabricObject): TBBox | undefined {
  const clipPath = object.clipPath as FabricObject | undefined;
  if (!clipPath) return undefined;
  const parts = isClipGroup(clipPath) ? clipPath.getObjects() : [clipPath];
  return parts
    .filter((part) => !part.inverted)
    .map((part) => {
      if (part.absolutePositioned) return part.getBoundingRect();
      const matrix = object.calcTransformMatrix();
      return util.makeBoundingBoxFromPoints(part.getCoords().map((corner) => corner.transform(matrix)));
    })
    .reduce<TBBox | undefined>((area, bounds) => (area ? intersection(area, bounds) : bounds), undefined);
}

function intersection(a: TBBox, b: TBBox): TBBox {
  const left = Math.max(a.left, b.left);
  const top = Math.max(a.top, b.top);
  return {
    left,
    top,
    width: Math.max(0, Math.min(a.left + a.width, b.left + b.width) - left),
    height: Math.max(0, Math.min(a.top + a.height, b.top + b.height) - top),
  };
}
