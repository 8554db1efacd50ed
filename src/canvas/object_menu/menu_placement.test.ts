// @vitest-environment jsdom
import type { FabricObject } from "fabric";
import { expect, it } from "vitest";
import { calculateRectangularCoordsAroundCenter, getRotationalRelativeCoords } from "../scene/geometry_utils";
import { ContextMenuMode } from "../scene/context_menu_mode";
import { FlagSnapshot } from "../../core/flags/flags";
import { getDropModes } from "./menu_drop";
import { getContextMenuPosition } from "./menu_placement";

const area = { x: 0, y: 0, width: 800, height: 600 };
const surroundings = { area, mode: ContextMenuMode.OPEN, isTemplateFlow: false, flags: new FlagSnapshot() };
/**
 * Shows no controls and has no infiniteClone, so it is not taken for a clone source and goes on to
 * be placed.
 */
const heart = { oCoords: {}, isControlVisible: () => false } as unknown as FabricObject;

interface Case {
  x: number;
  y: number;
  size?: number;
  angle?: number;
  mode?: ContextMenuMode;
  fills?: boolean;
}

/**
 * Places the menu of a square object given by its middle and its size. The anchor is rounded so
 * that the cases can be written in whole pixels.
 */
function place({ x, y, size = 100, angle = 0, mode = surroundings.mode, fills = false }: Case) {
  const corners = calculateRectangularCoordsAroundCenter({ x, y }, size, size, angle);
  const coords = getRotationalRelativeCoords(corners, 0);
  const anchor = getContextMenuPosition(heart, { ...surroundings, coords, mode, isFitToCanvas: fills })!;
  return { side: anchor.side, x: Math.round(anchor.x), y: Math.round(anchor.y) };
}

// A side's anchor lies about 27 pixels outside it: the first object ends at 300 + 50, which gives
// 377. At y 560 the bottom anchor would be at 637, past the page's 600, so the right side is next,
// and at x 760 that one fails too with 837. Where no side is used, the anchor is held 30 pixels
// above the page's end, at 570, or 400 above it for a high panel, at 200.
it.each<[string, Case, ReturnType<typeof place>]>([
  ["below it", { x: 400, y: 300 }, { side: "bottom", x: 400, y: 377 }],
  ["beside it where the page ends", { x: 400, y: 560 }, { side: "right", x: 477, y: 560 }],
  ["on the other side in the corner", { x: 760, y: 560 }, { side: "left", x: 683, y: 560 }],
  [
    "below the lowest corner of one that has no side in view",
    { x: 400, y: 300, size: 900 },
    { side: undefined, x: 400, y: 570 },
  ],
  [
    "within a picture that fills the page",
    { x: 400, y: 300, size: 600, fills: true },
    { side: undefined, x: 400, y: 570 },
  ],
  [
    "higher up when something high opens",
    { x: 400, y: 300, size: 600, fills: true, mode: ContextMenuMode.LINK_INSERT },
    { side: undefined, x: 400, y: 200 },
  ],
])("the menu of an object stands %s", (_, object, anchor) => {
  expect(place(object)).toEqual(anchor);
});

it("has no menu for a source that a student only takes from", () => {
  const source = { infiniteClone: true } as FabricObject;
  const coords = getRotationalRelativeCoords(
    calculateRectangularCoordsAroundCenter({ x: 9, y: 9 }, 9, 9, 0),
    0,
  );
  // With isFitToCanvas set, the sides of the object are not tried, so a source with nothing but
  // infiniteClone is enough.
  const position = (clone: string, isTemplateFlow: boolean) =>
    getContextMenuPosition(source, {
      ...surroundings,
      coords,
      isFitToCanvas: true,
      isTemplateFlow,
      flags: new FlagSnapshot({ "canvas-object-infinite-clone": clone }),
    });
  expect(position("VIEW_ONLY", false)).toBeUndefined();
  expect([position("VIEW_ONLY", true), position("OFF", false)]).not.toContain(undefined);
});

// In the first case the menu and submenu take 140 + 170 = 310 pixels, which leaves 800 - 400 - 310
// = 90 on the right, and that caps the distance. In the third, 432 pixels fit neither into the 300
// below nor the 300 above, hence the centre. At the small size only the wider of the two menus
// counts, so 800 - 650 - 140 leaves 10.
it.each([
  { at: [400, 100], height: 300, size: "medium", opens: ["drop_down", "drop_right", 90] },
  { at: [200, 500], height: 300, size: "medium", opens: ["drop_up", "drop_right", 100] },
  { at: [600, 300], height: 432, size: "large", opens: ["drop_center", "drop_left", 100] },
  { at: [650, 300], height: 200, size: "small", opens: ["drop_down", "drop_right", 10] },
] as const)("a menu of $height pixels at $at opens to where it has room", ({ at, height, size, opens }) => {
  const { vertical, horizontal, distance } = getDropModes({ x: at[0], y: at[1] }, height, area, size);
  expect([vertical, horizontal, distance]).toEqual(opens);
});
