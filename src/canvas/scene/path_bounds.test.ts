/*
 * Builds each path twice, once before and once after customPathBounds is applied, and compares
 * width, height and pathOffset to nine decimals.
 */
import { Path, type TSimplePathData } from "fabric";
import { expect, test } from "vitest";
import { customPathBounds } from "./path_bounds";

// The last two cases must reach the library's own calculation: a second M or an empty path isn't
// taken for a plain stroke.
test.each<[string, TSimplePathData]>([
  [
    "bends beyond its ends",
    [
      ["M", 0, 0],
      ["Q", 50, 80, 100, 0],
      ["Q", 120, -40, 90, 10],
      ["L", 95, 12],
    ],
  ],
  [
    "bends twice",
    [
      ["M", 10, 10],
      ["C", -60, 40, 140, 50, 60, 90],
      ["C", 60, 95, 61, 96, 62, 97],
    ],
  ],
  [
    "is a dot",
    [
      ["M", 5, 5],
      ["L", 5, 5],
    ],
  ],
  ["begins anew", [["M", 0, 0], ["L", 9, 9], ["M", 90, 90], ["L", 99, 80], ["Z"]]],
  ["is empty", []],
])("a stroke that %s keeps its size and place", (_name, path) => {
  const extent = () => {
    const { width, height, pathOffset } = new Path(path);
    return [width, height, pathOffset.x, pathOffset.y];
  };
  const before = extent();
  // The change sits on the prototype that all cases share. Unless it is put back, the next case
  // would take its "before" from the changed method.
  const { _calcBoundsFromPath: original } = Path.prototype as unknown as { _calcBoundsFromPath: unknown };
  customPathBounds();
  const after = extent();
  Object.assign(Path.prototype, { _calcBoundsFromPath: original });
  after.forEach((length, index) => expect(length).toBeCloseTo(before[index]!, 9));
});
