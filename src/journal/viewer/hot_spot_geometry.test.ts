/*
 * Checks where a hot spot's button lands and which way its player opens, and how angles fold into
 * a quarter turn. Upright objects are built in page pixels and go through placeButtons with a
 * picture that exactly fills its view.
 */
import { expect, test } from "vitest";
import type { CompositeImageHotspot } from "../../core/records/item";
import { fitImage } from "./fit_image";
import { foldAngle, placeButtons } from "./hot_spot_geometry";

/** An upright object on a page of 800 by 600. */
function objectAt(left: number, top: number, width: number, height: number): CompositeImageHotspot {
  const [right, bottom, middle, center] = [left + width, top + height, top + height / 2, left + width / 2];
  const at = (x: number, y: number) => ({ x, y });
  const coords = {
    tl: at(left, top),
    tr: at(right, top),
    bl: at(left, bottom),
    br: at(right, bottom),
    ml: at(left, middle),
    mr: at(right, middle),
    mt: at(center, top),
    mb: at(center, bottom),
  };
  return { coords, angle: 0, actions: [] } as unknown as CompositeImageHotspot;
}

test.each([
  ["left of its object", objectAt(300, 200, 200, 100), 280, true],
  ["right of one that stands at the left edge", objectAt(0, 200, 200, 100), 220, false],
  ["inside one that reaches from edge to edge", objectAt(10, 200, 780, 100), 55, false],
])("the button stands %s, and opens where there is room", (_, hotSpot, x, opensLeft) => {
  const fit = fitImage({ width: 800, height: 600 }, 800, 600);
  // With these sizes a button opens left only beyond 145 - 15 = 130. The first case gives 300 - 20
  // = 280; the second falls to -20, so it moves to 200 + 20 = 220.
  const [place] = placeButtons(hotSpot, fit, { count: 1, size: 30, openWidth: 145 });
  expect({ x: place!.x, opensLeft: place!.opensLeft }).toEqual({ x, opensLeft });
});

test("an object that lies on its side has the box of one that stands", () => {
  expect([0, 30, 60, 90, 135, 200, -80].map(foldAngle)).toEqual([0, 30, -30, 0, 45, 20, 10]);
});
