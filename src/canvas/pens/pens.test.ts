/*
 * Checks the arithmetic of the colour bar and of the popover's place as plain functions, with
 * nothing rendered.
 */
import { describe, expect, it } from "vitest";
import { choiceAt, choiceOf } from "./color_scale";
import { placePopover } from "./place_popover";

/**
 * Ten pixels for each of the 42 named colours, so a name's stretch starts at ten times its index.
 */
const BAR = 420;

describe("the colour scale", () => {
  it.each([
    [-50, 0, "rgba(245,254,24,1)", "bright yellow"],
    [BAR + 50, BAR - 1, "rgba(8,10,10,1)", "black"],
    [10 * 22 + 5, 225, "rgba(134,213,236,1)", "light blue "],
  ])("chooses what lies at %i", (height, y, color, name) => {
    expect(choiceAt(height, BAR)).toEqual({ y, color, name });
  });

  it("finds a colour where it was chosen, or the one that looks most like it", () => {
    // Lies between two stops, at position 137.5 / 420 * 41 = 13.4, so the search has to find a
    // mixed colour again.
    const { color, y } = choiceAt(137, BAR);
    expect(choiceOf(color, BAR).y).toBe(y);
    expect(choiceOf("#333333", BAR)).toMatchObject({ color: "#333333", name: "charcoal" });
    expect(choiceOf("#fff", BAR).name).toBe("white");
  });
});

describe("the size popover", () => {
  // The middle of the row is at 200 + 400 / 2 = 400. The first tool gives 10 - 400 + 150 = -240,
  // the last 800 - 10 - 400 - 150 = 240.
  const place = { pickerLeft: 200, pickerWidth: 400, popoverWidth: 300 };
  it.each([
    ["over the middle on a phone", { areaWidth: 400, position: 0, toolCount: 6 }, "0px"],
    ["at the left edge for the first tool", { areaWidth: 800, position: 0, toolCount: 6 }, "-240px"],
    ["at the right edge for the last tool", { areaWidth: 800, position: 5, toolCount: 6 }, "240px"],
    ["over its tool elsewhere", { areaWidth: 1200, position: 1, toolCount: 7 }, `${(100 / 14) * -4}%`],
  ])("stands %s", (_, options, offset) => {
    expect(placePopover({ ...place, ...options })).toBe(offset);
  });
});
