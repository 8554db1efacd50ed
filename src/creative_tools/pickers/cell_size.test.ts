/*
 * Checks cell sides for several heights, including the drop from 100 to 34 at one pixel more.
 */
import { expect, test } from "vitest";
import { cellSize } from "./cell_size";

test.each([
  [300, "medium", 120],
  [50, "small", 100],
  [51, "small", 34],
  [300, "large", 200],
  [420, "xlarge", 168],
] as const)("in %d pixels of height a %s screen has cells of %d", (height, size, cell) => {
  expect(cellSize(height, size)).toBe(cell);
});
