/*
 * Checks that keywords survive the way from typed lines to the stored text and back, and that a
 * link yields an id just when it holds exactly one.
 */
import { expect, test } from "vitest";
import { findActivityId, toLines, toStored } from "./search_keywords";

test("words and phrases come back as they were typed", () => {
  expect(toStored("bean\nlife cycle\n")).toBe('bean "life cycle"');
  expect(toLines('bean "life cycle"')).toBe("bean\nlife cycle");
  expect(toLines("")).toBe("");
});

test.each([
  ["https://kivora.test/#/activities/library?promptId=prompt.1a-2b&my_library", "prompt.1a-2b"],
  ["prompt.1 prompt.1", undefined],
  ["https://kivora.test", undefined],
])("%s leads to %s", (link, id) => {
  expect(findActivityId(link)).toBe(id);
});
