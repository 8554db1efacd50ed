/*
 * Checks which Twitter usernames pass or are refused, and that no more than two passions stay
 * chosen.
 */
import { expect, test } from "vitest";
import { readTwitterUsername, togglePassion } from "./application_answers";

const WRONG = "Oops! Wrong Twitter Username";

test.each([
  ["@beans", "beans"],
  ["", ""],
  ["@@beans", "Invalid Twitter Username"],
  ["my beans", "Invalid Twitter Username"],
  ["@KIVORA", WRONG],
  ["MyTwitter", WRONG],
])("the Twitter username %s", (typed, expected) => {
  const name = readTwitterUsername(typed);
  // A refusal is compared by its title alone.
  expect(typeof name === "string" ? name : name.title).toBe(expected);
});

test("a third passion takes the place of the first", () => {
  // reduce also passes an index and the array, which togglePassion doesn't take.
  const chosen = ["Math", "Literacy", "The Arts"].reduce<string[]>(togglePassion, []);
  expect(chosen).toEqual(["Literacy", "The Arts"]);
  expect(togglePassion(chosen, "Literacy")).toEqual(["The Arts"]);
});
