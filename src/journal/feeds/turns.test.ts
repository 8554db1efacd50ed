// @vitest-environment jsdom
import { expect, test, vi } from "vitest";
import { waitForTurn } from "./turns";

/**
 * The page of the test has no layout, so each place gets a fixed rectangle, 600 high.
 */
function placeAt(top: number): Element {
  const place = document.createElement("div");
  place.getBoundingClientRect = () => new DOMRect(0, top, 700, 600);
  return place;
}

test("cards are drawn one at a time, the nearest first, and not once they are gone", () => {
  vi.useFakeTimers();
  const drawn: string[] = [];
  const wait = (name: string, top: number) => waitForTurn(placeAt(top), () => drawn.push(name));
  wait("far below", 3000);
  const leave = wait("gone", 900);
  wait("in sight", 100);
  // Its bottom lies at -900, so it is 900 away. That beats "far below", which is 3000 less the
  // window height away.
  wait("above", -1500);

  vi.advanceTimersToNextTimer();
  expect(drawn).toEqual(["in sight"]);
  leave();
  vi.runAllTimers();
  expect(drawn).toEqual(["in sight", "above", "far below"]);

  // The queue has run empty by now, so this card must start the waiting anew.
  wait("later", 0);
  vi.runAllTimers();
  expect(drawn.at(-1)).toBe("later");
});
