import {
  Textbox,
  controlsUtils,
  type FabricObject,
  type Transform,
  type TransformActionHandler,
  type XY,
} from "fabric";
import { rotatePointAroundCenter } from "./geometry_utils";
import { selectionPadding } from "./object_geometry";

type Direction = "x" | "y" | "equally";

const WIDEST = 100_000;

/**
 * What a control does: most objects are scaled, as the library does it. A label's text is never stretched by its sides,
 * and some objects are drawn anew in their new size.
 */
export function resizing(by: Direction, scale: TransformActionHandler): TransformActionHandler {
  const changeSize = controlsUtils.wrapWithFireEvent(
    "scaling",
    controlsUtils.wrapWithFixedAnchor((_event, transform: Transform, x, y) => {
      const { target } = transform;
      if (target.lockScalingX || target.lockScalingY) return false;
      const { width, height } = sizeAtPointer(transform, by, { x, y });
      return target instanceof Textbox
        ? resizeLabel(target, by, width, height)
        : resizeObject(target, by, width, height);
    }),
  );
  return (event, transform: Transform & { grabbedAt?: number }, x, y) => {
    const { target, corner } = transform;
    const changesSize = target.kivoraScaleChangesSize || (target instanceof Textbox && by !== "equally");
    // The handles of small objects stand away from them. The library takes that distance off on one side only, and
    // would let it change while the object does.
    const control = target.controls[corner];
    transform.grabbedAt ??= target.padding;
    // A text that gets wider gets less high. Its first line stays where it is.
    if (by === "x" && target instanceof Textbox) transform.originY = "top";
    const padding = transform.grabbedAt / (target.canvas?.getZoom() ?? 1);
    const away = { x: Math.sign(control.x) * padding, y: Math.sign(control.y) * padding };
    const { x: awayX, y: awayY } = rotatePointAroundCenter(away, { x: 0, y: 0 }, target.angle);
    target.padding = 0;
    const isChanged = (changesSize ? changeSize : scale)(event, transform, x - awayX, y - awayY);
    target.padding = selectionPadding(target);
    return isChanged;
  };
}

function sizeAtPointer(transform: Transform, by: Direction, pointer: XY) {
  const { target, corner, originX, originY, altKey } = transform;
  const control = target.controls[corner];
  const anchor = target.getPositionByOrigin(originX, originY);
  const point = rotatePointAroundCenter(pointer, anchor, target.angle * -1);
  const size = target._getTransformedDimensions();
  const reach = altKey ? 2 : 1;
  // Beyond the opposite side an object is as small as it can be.
  let across = Math.max(0, (point.x - anchor.x) * Math.sign(control.x) * reach);
  let down = Math.max(0, (point.y - anchor.y) * Math.sign(control.y) * reach);
  if (by === "equally") {
    const factor = (across + down) / (size.x + size.y);
    across = size.x * factor;
    down = size.y * factor;
  }
  return {
    width: across / target.scaleX - target.strokeWidth,
    height: down / target.scaleY - target.strokeWidth,
  };
}

export function resizeObject(object: FabricObject, by: Direction, width: number, height: number): boolean {
  const before = { width: object.width, height: object.height };
  const lowest = object.getUserManipulationMinHeight?.() ?? 0;
  const highest = object.getUserManipulationMaxHeight?.() ?? WIDEST;
  object.set({ height: clamp(by === "x" ? object.height : height, lowest, highest) });
  // An arrow's smallest width follows from its height.
  const narrowest = object.getUserManipulationMinWidth?.() ?? 0;
  const widest = object.getUserManipulationMaxWidth?.() ?? WIDEST;
  object.set({ width: clamp(by === "y" ? object.width : width, narrowest, widest) });
  return object.width !== before.width || object.height !== before.height;
}

function resizeLabel(label: Textbox, by: Direction, width: number, height: number): boolean {
  const before = { width: label.width, height: label.height };
  if (by === "y") label.set({ minHeight: Math.max(0, height) });
  else if (width >= label.getMinWidth()) label.set({ width });
  return label.width !== before.width || label.height !== before.height;
}

function clamp(value: number, lowest: number, highest: number): number {
  return Math.min(Math.max(value, lowest), highest);
}
