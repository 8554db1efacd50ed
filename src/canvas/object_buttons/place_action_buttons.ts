import type { FabricObject, XY } from "fabric";
import type { Style } from "../../design/layout/style_sheet";
import { isRotateControlProtruding, ROTATE_CONTROL_SIZE, ROTATING_POINT_OFFSET } from "../scene/controls";
import type { RelativeCoords } from "../scene/geometry_utils";
import {
  getMidHandlePosition,
  getSortedSides,
  isObjectOutsideViewport,
  type Area,
  type Side,
  type Size,
} from "../scene/object_geometry";

/** To which side of its object a button stands. */
type ButtonSide = "left" | "right";

export interface PlacedButtons {
  /** From the lowest up, and from left to right. */
  points: XY[];
  side: ButtonSide;
}

/** Pixels, as all below. */
const DISTANCE = 19;
const GAP = 5;

interface ButtonRow {
  count: number;
  size: number;
}

interface Surroundings {
  /** Where a button can be seen. */
  area: Area;
  activeObject?: FabricObject | null;
  /** Where the menu of the selected object stands. */
  menuSide?: Side["side"];
}

/** In a column beside the left side of the object, or beside the right one when the left is out of sight. */
export function placeBesideObject(
  object: FabricObject,
  { count, size }: ButtonRow,
  { area, activeObject, menuSide }: Surroundings,
): PlacedButtons {
  /** On the selected object they leave room for the handles and the menu. */
  const distanceFrom = (side: Side["side"]) => {
    if (object !== activeObject) return DISTANCE;
    const handle = side === "top" && isRotateControlProtruding(object) ? GAP + ROTATE_CONTROL_SIZE : 0;
    return ROTATING_POINT_OFFSET + handle + (side === menuSide ? GAP + size : 0);
  };
  const offsets = count > 1 ? [(-2 * size) / 3, (2 * size) / 3] : [0];
  const pointsAt = ({ p1, p2, side }: Side) =>
    offsets
      .map((along) => getMidHandlePosition(p1, p2, distanceFrom(side), along))
      .map(({ x, y }) => ({ x, y }))
      .sort((a, b) => b.y - a.y || a.x - b.x);
  const sides = getSortedSides(object.calcOCoords() as unknown as RelativeCoords, ({ mid }) => mid.x);
  const points = pointsAt(sides[0]);
  const isHidden = isObjectOutsideViewport(
    points.map(({ x }) => x),
    points.map(({ y }) => y),
    area,
    size,
  );
  return isHidden ? { points: pointsAt(sides.at(-1)!), side: "right" } : { points, side: "left" };
}

/** In a row at the bottom left: nothing is beside a picture that fills the canvas. */
export function placeAtBottom(
  { count, size }: ButtonRow,
  canvas: Size,
  isCaptionElsewhere: boolean | undefined,
): PlacedButtons {
  const y = canvas.height - (canvas.width < 850 ? 110 : 55);
  const left = isCaptionElsewhere ? 30 : 80;
  const points = Array.from({ length: count }, (_, index) => ({ x: left + index * (size + 8), y }));
  return { points, side: "left" };
}

interface Paddings {
  paddingLeft: number;
  paddingRight: number;
}

/** What opens from a button lies under it, with room for it: to the left or, where that has no room, to the right. */
export function placeActionPopover(
  { point: { x, y }, side, isAtBottom }: { point: XY; side: ButtonSide; isAtBottom: boolean },
  { width, paddings }: { width: number; paddings?: Record<ButtonSide, Paddings> },
  area: Area,
): Style {
  if (isAtBottom) return { width, top: y - 80, left: x - 20 };
  const leftward = { left: x - width + 25, ...paddings?.left };
  const rightward = { left: x - 25, ...paddings?.right };
  const opensLeft = side === "left" ? leftward.left > area.x : rightward.left + width >= area.x + area.width;
  return { width, top: y, translate: "0 -50%", ...(opensLeft ? leftward : rightward) };
}
