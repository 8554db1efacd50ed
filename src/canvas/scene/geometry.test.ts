/*
 * Checks the plain geometry behind handles, rotation and visibility with tables of cases, without
 * a canvas. The first test chains the helpers: corners are computed for an angle, renamed as a
 * viewer sees them, and then give the handle positions. The others call one function per row and
 * compare its answer.
 */
import { expect, test } from "vitest";
import { calculateRectangularCoordsAroundCenter, getRotationalRelativeCoords } from "./geometry_utils";
import {
  getMidHandlePosition,
  getSortedSides,
  isObjectOutsideViewport,
  isObjectSelectable,
} from "./object_geometry";
import { getSnappedAngle } from "./rotation_utils";

const round = ({ x, y }: { x: number; y: number }) => [Math.round(x), Math.round(y)];

test.each([0, 30, 45, 90, 135, 180, 270, 315, 400, -90])(
  "an object turned by %i° has its handles outside, and its top left corner at the top left",
  (angle) => {
    const corners = calculateRectangularCoordsAroundCenter({ x: 100, y: 50 }, 60, 40, angle);
    const seen = getRotationalRelativeCoords(corners, angle);
    // At 45 degrees and its odd multiples a side slopes by exactly the limit, so rounding errors
    // need the small tolerance.
    expect(seen.tl.x).toBeLessThanOrEqual(seen.tr.x + 1e-9);
    expect(seen.tl.y).toBeLessThanOrEqual(seen.bl.y + 1e-9);
    expect(Math.abs(seen.tr.y - seen.tl.y)).toBeLessThanOrEqual(seen.tr.x - seen.tl.x + 1e-9);
    for (const { p1, p2, mid, side } of getSortedSides(seen, ({ mid: { y } }) => y)) {
      // Lengthens the line from the centre by 10. At 0 degrees the right side's middle (130, 50)
      // is 30 away, so the factor 4/3 gives (140, 50).
      const further = 1 + 10 / Math.hypot(mid.x - 100, mid.y - 50);
      const outside = { x: 100 + (mid.x - 100) * further, y: 50 + (mid.y - 50) * further };
      expect([side, ...round(getMidHandlePosition(p1, p2, 10))]).toEqual([side, ...round(outside)]);
    }
  },
);

// Without a step given, 88.1 is caught from 1.9 degrees away, while 92.5 is too far at 2.5.
test.each([
  [91.5, undefined, 90],
  [88.1, undefined, 90],
  [92.5, undefined, 92.5],
  [-1, undefined, 0],
  [359, undefined, 360],
  [46, 45, 45],
])("%f° catches at every %s° as %f°", (angle, snap, expected) => {
  expect(getSnappedAngle(angle, snap)).toBeCloseTo(expected);
});

// Each pair holds the extreme coordinates along one axis; touching the view partly is enough to be
// in it.
test.each([
  ["inside", [10, 20], [10, 20], false],
  ["half outside", [-10, 20], [10, 20], false],
  ["left of it", [-20, -10], [10, 20], true],
  ["right of it", [101, 120], [10, 20], true],
  ["above it", [10, 20], [-20, -10], true],
  ["below it", [10, 20], [101, 120], true],
])("what lies %s is in view or not", (_, xs, ys, isOutside) => {
  expect(isObjectOutsideViewport(xs, ys, { x: 0, y: 0, width: 100, height: 100 })).toBe(isOutside);
});

// `includeLocked` brings back just the locked text: the unselectable picture and the drawing stay
// out of reach.
test.each([
  [{ type: "textbox", selectable: true }, true, true],
  [{ type: "textbox", selectable: true, kivoraLockStatus: "locked" }, false, true],
  [{ type: "image", selectable: true, kivoraLockStatus: "move_only" }, true, true],
  [{ type: "image", selectable: false }, false, false],
  [{ type: "group", kivoraGroupType: "drawing", selectable: true }, false, false],
])("keys reach %o: %s, with locked ones: %s", (object, reached, withLocked) => {
  expect([isObjectSelectable(object), isObjectSelectable(object, { includeLocked: true })]).toEqual([
    reached,
    withLocked,
  ]);
});
