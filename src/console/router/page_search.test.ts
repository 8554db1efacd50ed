// @vitest-environment jsdom
import { expect, test } from "vitest";
import { browserHistory } from "../../core/routing/history";
import { moveSearchIntoRoute } from "./page_search";

// The search joins the route with "?" when that has no parameters of its own, and with "&" behind
// "?tab=1". An encoded "%2F" must come through unchanged, and an address without a search stays as
// it is.
test.each([
  ["/?ref=x#/class/5", "/#/class/5?ref=x"],
  ["/?ref=x&code=%2F#/class/5?tab=1", "/#/class/5?tab=1&ref=x&code=%2F"],
  ["/?ref=x", "/#/?ref=x"],
  ["/#/class/5", "/#/class/5"],
])("%s becomes %s", (address, moved) => {
  const { pathname, search, hash } = new URL(address, window.location.href);
  browserHistory.replace({ pathname, search, hash });
  moveSearchIntoRoute();
  expect(window.location.href).toBe(new URL(moved, window.location.href).href);
});
