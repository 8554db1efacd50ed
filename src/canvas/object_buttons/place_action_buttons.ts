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

/** The middle of a button beside an object. On the selected one it leaves room for the handles and the menu. */
export function getActionButtonPosition(
  { p1, p2, side }: Side,
  object: FabricObject,
  activeObject: FabricObject | null | undefined,
  menuSide: Side["side"] | undefined,
  buttonSize: number,
  along: number,
): XY {
  let distance = DISTANCE;
  if (object === activeObject) {
    distance = ROTATING_POINT_OFFSET;
    if (side === "top" && isRotateControlProtruding(object)) distance += GAP + ROTATE_CONTROL_SIZE;
    if (side === menuSide) distance += GAP + buttonSize;
  }
  const { x, y } = getMidHandlePosition(p1, p2, distance, along);
  return { x, y };
}

/** In a column beside the left side of the object, or beside the right one when the left is out of sight. */
export function placeBesideObject(
  coords: RelativeCoords,
  count: number,
  buttonSize: number,
  area: Area,
  positionOf: (side: Side, along: number) => XY,
): PlacedButtons {
  const offsets = count > 1 ? [(-2 * buttonSize) / 3, (2 * buttonSize) / 3] : [0];
  const sides = getSortedSides(coords, ({ mid }) => mid.x);
  const pointsAt = (side: Side) =>
    offsets.map((along) => positionOf(side, along)).sort((a, b) => b.y - a.y || a.x - b.x);
  const points = pointsAt(sides[0]);
  const isHidden = isObjectOutsideViewport(
    points.map(({ x }) => x),
    points.map(({ y }) => y),
    area,
    buttonSize,
  );
  return isHidden ? { points: pointsAt(sides.at(-1)!), side: "right" } : { points, side: "left" };
}

/** In a row at the bottom left: nothing is beside a picture that fills the canvas. */
export function placeAtBottom(
  count: number,
  buttonSize: number,
  canvas: Size,
  isCaptionElsewhere: boolean | undefined,
): PlacedButtons {
  const y = canvas.height - (canvas.width < 850 ? 110 : 55);
  const left = isCaptionElsewhere ? 30 : 80;
  const points = Array.from({ length: count }, (_, index) => ({ x: left + index * (buttonSize + 8), y }));
  return { points, side: "left" };
}

interface Paddings {
  paddingLeft: number;
  paddingRight: number;
}

/** What opens from a button lies under it, with room for it: to the left or, where that has no room, to the right. */
export function placeActionPopover(
  isAtBottom: boolean,
  { x, y }: XY,
  side: ButtonSide,
  width: number,
  area: Area,
  paddings?: Record<ButtonSide, Paddings>,
): Style {
  if (isAtBottom) return { width, top: y - 80, left: x - 20 };
  const leftward = { left: x - width + 25, ...paddings?.left };
  const rightward = { left: x - 25, ...paddings?.right };
  const opensLeft = side === "left" ? leftward.left > area.x : rightward.left + width >= area.x + area.width;
  return { width, top: y, translate: "0 -50%", ...(opensLeft ? leftward : rightward) };
}
