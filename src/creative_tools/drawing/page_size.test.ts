/*
 * Checks the page geometry in plain numbers, without a canvas. Fitted pages are compared to three
 * decimals because dividing by a ratio rarely ends evenly; whole-number areas are compared
 * exactly.
 */
import { expect, test } from "vitest";
import { fitPage, freeCanvasArea } from "./page_size";

test.each([
  ["a wide area", 1200, 700, 1.3333, { width: 890.6444, height: 668, x: 154.6778, y: 16 }],
  ["a high area", 1000, 700, 1.7778, { width: 968, height: 544.4932, x: 16, y: 77.7534 }],
])("a page of a fixed shape lies in the middle of %s", (_, width, height, ratio, expected) => {
  const page = fitPage({ width, height }, ratio);
  expect(page.width).toBeCloseTo(expected.width, 3);
  expect(page.height).toBeCloseTo(expected.height, 3);
  expect(page.inset!.x).toBeCloseTo(expected.x, 3);
  expect(page.inset!.y).toBeCloseTo(expected.y, 3);
});

test("tools take room from a page only where they lie on it", () => {
  const content = { x: 0, y: 0, width: 1000, height: 700 };
  const free = { x: 100, y: 0, width: 900, height: 650 };
  expect(freeCanvasArea(free, content, fitPage(content, 0))).toEqual(free);
  // Ratio 0.5 makes a page of 334 by 668 at inset 333, 16. The 100 of tools at the left end before
  // it, but the 50 below reach past its margin of 16, so 668 - 50 = 618 stays free.
  const high = fitPage(content, 0.5);
  expect(freeCanvasArea(free, content, high)).toEqual({ x: 0, y: 0, width: 334, height: 618 });
  const besideTools = { ...content, x: 90, width: 910 };
  expect(freeCanvasArea(free, besideTools, besideTools)).toEqual({ ...free, x: 10 });
  expect(freeCanvasArea(content, besideTools, besideTools)).toEqual({ ...besideTools, x: 0 });
});
