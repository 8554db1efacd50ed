import { expect, test } from "vitest";
import { wordsOn } from "./page_words";

test("a page is heard as one reads it, without what its author keeps from being read out", () => {
  const label = (text: string, left: number, top: number, more = {}) => ({
    type: "textbox",
    ...{ text, left, top, height: 20, ...more },
  });
  const words = wordsOn([
    label("The root", 0, 200),
    label("Day 5", 300, 45),
    label("Day 1", 100, 50),
    { type: "image", left: 0, top: 400, height: 100, kivoraAltText: "A bean with a white root" },
    label("* * *", 0, 600, { kivoraIsAccessible: false }),
    label("\u200B", 0, 700),
    null,
  ]);
  expect(words).toBe("Day 1\nDay 5\nThe root\nA bean with a white root");
});
