/*
 * Checks how many items countFitting lets onto a line, for several widths and counts.
 */
import { expect, test } from "vitest";
import { countFitting } from "./fitting_items";

// In the second row 100 - 30 leaves 70, enough for one 40.
test.each([
  ["all of them", 100, [40, 40, 30], 2, 2],
  ["those that leave room for the words about the others", 100, [40, 40, 30], 3, 1],
  ["at least the first", 20, [40, 40, 30], 2, 1],
  ["a single one, however long", 20, [40], 1, 1],
])("shows %s", (_, room, widths, count, shown) => {
  expect(countFitting(room, widths, count)).toBe(shown);
});
