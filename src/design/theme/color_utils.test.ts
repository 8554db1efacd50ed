/*
 * Holds the colour helpers to worked values: which spellings are read or refused, how lightness
 * and opacity change, and how far apart two colours look. It also compares the colour constants
 * with the stylesheet, which has to declare each of them with the same value.
 */
import { readFileSync } from "node:fs";
import { expect, test } from "vitest";
import { ColorUtils } from "./color_utils";
import { AppThemeColors } from "./colors";

test("styles and scripts draw with the same colours", () => {
  const css = readFileSync(new URL("./tokens.css", import.meta.url), "utf8").toUpperCase();
  // Both sides are in upper case, so a hex digit written in the other case doesn't fail the test.
  for (const [name, value] of Object.entries(AppThemeColors))
    expect(css).toContain(`--${name}: ${value};`.toUpperCase());
});

// A channel above 255 is passed on as it is, and an alpha that is a lone dot counts as opaque.
test.each([
  ["#396FBF", "rgba(57, 111, 191, 1)"],
  ["abc", "rgba(170, 187, 204, 1)"],
  ["RGBA( 10 , 20 , 30 , .5 )", "rgba(10, 20, 30, 0.5)"],
  ["rgba(1,2,3,.)", "rgba(1, 2, 3, 1)"],
  ["rgb(300, 0, 0)", "rgba(300, 0, 0, 1)"],
  [[1, 2, 3], "rgba(1, 2, 3, 1)"],
])("reads the colour %s", (color, written) => {
  expect(ColorUtils.toRgbaString(color)).toBe(written);
});

test.each(["#abcd", " rgb(1, 2, 3)", "rgb(1.5, 2, 3)", "hsl(1, 2%, 3%)", "red"])("refuses %s", (color) => {
  expect(() => ColorUtils.toRgbaString(color)).toThrow(`Unable to parse color from string ${color}`);
});

test("lightens, darkens and fades as the eye sees it", () => {
  expect(ColorUtils.setLightness("#396FBF", 0.5)).toBe("rgba(67, 118, 199, 1)");
  expect(ColorUtils.setLightness("#000000", 1)).toBe("rgba(255, 255, 255, 1)");
  expect(ColorUtils.getLightness("#396FBF")).toBeCloseTo(0.4697, 4);
  expect(ColorUtils.setAlpha("#396FBF", 0.3)).toBe("rgba(57, 111, 191, 0.3)");
  expect(ColorUtils.getAlpha("rgba(0, 0, 0, 0.7)")).toBe(0.7);
});

test("measures how different colours look", () => {
  expect(ColorUtils.distance("#396FBF", "#396FBF")).toBe(0);
  expect(ColorUtils.distance("#FFFFFF", "#000000")).toBeCloseTo(100, 5);
  // The same pair in both orders: 9.437 against 9.531, because the first colour sets the scale.
  expect(ColorUtils.distance("#396FBF", "#2E5999")).toBeCloseTo(9.437, 3);
  expect(ColorUtils.distance("#2E5999", "#396FBF")).toBeCloseTo(9.531, 3);
});
