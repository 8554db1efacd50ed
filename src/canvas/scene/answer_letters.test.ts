/*
 * Checks the letter height taken from a sheet's texts, and the limit that holds when they are
 * larger or absent.
 */
import type { Textbox } from "fabric";
import { expect, test } from "vitest";
import { lettersOfSheet } from "./answer_letters";

/**
 * Doubled font at half scale: 24 becomes 48 * 0.5 = 24, so a result that ignores scaleY fails.
 */
const text = (fontSize: number, answer = {}) =>
  ({ type: "textbox", fontSize: 2 * fontSize, scaleY: 0.5, ...answer }) as Textbox;

test.each([
  ["a title and its question", [text(24), text(16)], 16],
  ["most questions", [text(24), text(16), text(16), text(12)], 16],
  ["its teacher, and not of answers", [text(16), text(10, { ownScale: 1 }), text(10, { ownScale: 1 })], 16],
  ["a poster", [text(90)], 30],
  ["a photo of paper", [], 30],
])("answers have the letters of %s", (_, texts, letters) => {
  expect(lettersOfSheet(texts, { width: 1200, height: 600 })).toBe(letters);
});
