/*
 * Checks how measurements become size classes, how those select style variants, and which test ids
 * are refused. The functions are called directly with plain values, and no component is drawn.
 */
import { expect, test } from "vitest";
import { fromHeight, fromWidth, getBestVariantForSize, layoutSizeOf } from "./size_class";
import { styleForSize, StyleSheet } from "./style_sheet";
import { testIDMistake } from "./test_id";

// The measures sit on both sides of each limit. A limit belongs to the class above it: a width of
// 320 is xsmall, 321 is small.
test.each([
  [fromWidth, [320, 321, 511, 512, 767.5, 768, 1023, 1024]],
  [fromHeight, [449, 450, 511, 512, 613.5, 614, 811, 812]],
])("%o steps at its limits", (classOf, measures) => {
  expect(measures.map(classOf)).toEqual([
    "xsmall",
    "small",
    "small",
    "medium",
    "medium",
    "large",
    "large",
    "xlarge",
  ]);
});

test.each([
  [1024, 600, 0, { size: "medium", width: "xlarge", height: "medium", fullScreenTabletAspectRatio: false }],
  [1024, 768, 0, { size: "large", fullScreenTabletAspectRatio: true }],
  [1024, 668, 100, { fullScreenTabletAspectRatio: true }],
  [500, 500, 0, { size: "small", fullScreenTabletAspectRatio: false }],
])("a layout of %d by %d", (width, height, offset, expected) => {
  expect(layoutSizeOf(width, height, offset)).toMatchObject(expected);
});

test("variants step towards medium and never past it", () => {
  const variants = { small: 1, large: 2 };
  const found = (["xsmall", "medium", "xlarge"] as const).map((size) =>
    getBestVariantForSize(variants, size),
  );
  expect(found).toEqual([1, undefined, 2]);
  // A variant of 0 counts as found, since only undefined continues the search.
  expect(getBestVariantForSize({ medium: 0 }, "xlarge")).toBe(0);
});

test("a later style wins over an earlier one's variant", () => {
  const { box } = StyleSheet.create({ box: { width: 50, height: 50, small: { width: 40, height: 40 } } });
  expect(box).toEqual({ width: 50, height: 50 });
  // For xsmall the search lands on the `small` variant, 40 by 40, and the later height of 10 then
  // replaces its 40.
  expect(styleForSize([box, [null, { height: 10 }]], "xsmall")).toEqual({ width: 40, height: 10 });
  expect(styleForSize(box, "medium")).toEqual({ width: 50, height: 50 });
});

test.each([
  [undefined, false, undefined],
  [undefined, true, "No testID"],
  ["", true, undefined],
  [":", false, "Invalid"],
  ["ab", false, "Invalid"],
  [5, false, "type number: 5"],
  [":image", false, "Reserved"],
  [":image-lock-button", false, undefined],
])("the test id %j", (testID, isRequired, mistake) => {
  // "none" stands in on both sides, so a case without a mistake passes only when no message comes
  // back.
  expect(testIDMistake(testID, "Pressable", isRequired) ?? "none").toContain(mistake ?? "none");
});
