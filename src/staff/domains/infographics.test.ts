/*
 * Checks that blanks around addresses and empty entries between commas disappear.
 */
import { expect, test } from "vitest";
import { readAddresses } from "./infographics";

test.each([
  ["one@home.test,two@home.test", 2],
  [" one@home.test ,, two@home.test,", 2],
  [" , ", 0],
])("%j holds %i addresses", (typed, count) => {
  // A count of 0 expects an empty list.
  expect(readAddresses(typed)).toEqual(["one@home.test", "two@home.test"].slice(0, count));
});
