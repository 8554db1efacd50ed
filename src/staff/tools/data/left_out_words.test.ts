/*
 * Checks both wordings: 12 leaves an exact remainder, 99 falls under the cap.
 */
import { expect, test } from "vitest";
import { leftOutWords } from "./left_out_words";

test.each([
  [12, "plus 2 more objects"],
  [99, "plus over 99 more objects"],
])("of %i references the first ten show", (count, words) => {
  expect(leftOutWords(count)).toBe(words);
});
