// @vitest-environment jsdom
import type { FabricObject } from "fabric";
import { expect, it } from "vitest";
import { calculateRectangularCoordsAroundCenter, getRotationalRelativeCoords } from "../scene/geometry_utils";
import type { Side } from "../scene/object_geometry";
import { placeActionPopover, placeAtBottom, placeBesideObject } from "./place_action_buttons";

const area = { x: 0, y: 0, width: 800, height: 600 };
/**
 * Shared by the cases: place() gives it new corners before each placement. Passing this same
 * object as activeObject makes it the selected one, since the code compares by identity.
 */
const object = { isControlVisible: () => false } as unknown as FabricObject;

function place(x: number, activeObject?: FabricObject, menuSide?: Side["side"]) {
  const corners = calculateRectangularCoordsAroundCenter({ x, y: 300 }, 100, 100, 0);
  object.calcOCoords = () => getRotationalRelativeCoords(corners, 0) as never;
  const { points, side } = placeBesideObject(
    object,
    { count: 2, size: 30 },
    { area, activeObject, menuSide },
  );
  // Rounded, because the offsets are thirds of the button size and the geometry can leave
  // fractions.
  return [side, ...points.map((point) => [Math.round(point.x), Math.round(point.y)])];
}

it("puts two buttons above each other to the left, or to the right at the edge", () => {
  // The left edge is at 350, and 19 further out is 331. The two buttons stand 20 below and above
  // the middle at 300, the lower first.
  expect(place(400)).toEqual(["left", [331, 320], [331, 280]]);
  // Here the left edge is at -10, which would put the buttons at -29, outside the area. They go 19
  // beyond the right edge at 90 instead.
  expect(place(40)).toEqual(["right", [109, 320], [109, 280]]);
});

it("leaves room for the handles of the selected object, and for its menu", () => {
  expect(place(400, object)).toEqual(["left", [323, 320], [323, 280]]);
  // The menu on the same side pushes them out by another 35, the button size of 30 and a gap of 5.
  expect(place(400, object, "left")).toEqual(["left", [288, 320], [288, 280]]);
});

it("puts them into a row over a picture that fills the canvas", () => {
  expect(placeAtBottom({ count: 2, size: 40 }, { width: 850, height: 600 }, false).points).toEqual([
    { x: 80, y: 545 },
    { x: 128, y: 545 },
  ]);
  expect(placeAtBottom({ count: 1, size: 30 }, { width: 390, height: 600 }, true).points).toEqual([
    { x: 30, y: 490 },
  ]);
});

it("opens what belongs to a button to the side with room", () => {
  const left = (x: number, side: "left" | "right") =>
    placeActionPopover({ point: { x, y: 300 }, side, isAtBottom: false }, { width: 200 }, area).left;
  // In turn: 400 - 175 fits on the left; 100 - 175 doesn't, so it opens at 100 - 25; 375 + 200
  // stays within 800; 675 + 200 doesn't, so it turns to 700 - 175.
  expect([left(400, "left"), left(100, "left"), left(400, "right"), left(700, "right")]).toEqual([
    225, 75, 375, 525,
  ]);
});
