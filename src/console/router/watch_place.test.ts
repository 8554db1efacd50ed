// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test } from "vitest";
import { beginConsole } from "../lifetime";
import { defineScreen, ScreenController } from "../screen";
import { router } from "./console_router";
import { watchPlace } from "./watch_place";

const screen = defineScreen(ScreenController, () => null);
/**
 * Gives the change of address and the promises of an opening screen time to run before a test
 * looks at them.
 */
const settle = () => new Promise((done) => setTimeout(done, 5));
let endConsole: () => void;

async function go(path: string): Promise<void> {
  router.location.setPath(path);
  await settle();
}

beforeEach(async () => {
  endConsole = beginConsole();
  // The guard of "/slow" never settles, so the address moves on while the screen of "/activity"
  // stays on show.
  router.connect(
    { "/": { screen }, "/activity": { screen }, "/slow": { screen, guard: () => new Promise(() => {}) } },
    { locationChanged() {}, routeSucceeded() {}, routeFailed() {} },
  );
  router.start();
  await go("/activity");
});
afterEach(() => {
  router.dispose();
  endConsole();
});

// In the third case the path ends up the same, "/activity", and only the number of the visit tells
// that the person has been away.
test.each([
  ["somebody stays", async () => {}, true],
  ["they go on, while the next screen isn't ready", () => go("/slow"), false],
  ["they go back and open the same again", () => go("/").then(() => go("/activity")), false],
  ["the console ends", () => Promise.resolve(endConsole()), false],
])("what was asked for is wanted only where it was asked: %s", async (_, move, isWanted) => {
  // Taken before the move, since it remembers the path and visit of this moment.
  const isHere = watchPlace();
  await move();
  expect(isHere()).toBe(isWanted);
});
