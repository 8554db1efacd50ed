// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from "vitest";
import { isReaderFree, until } from "./free_reader";

// Replaces the app's own record of open layers with a look into the document, so that a case can
// open a dialog by markup alone.
vi.mock("../../design/overlays/layers", () => ({
  isSomethingOpen: () => document.querySelector("dialog[open]") !== null,
}));

const scrollTo = (y: number) => Object.defineProperty(window, "scrollY", { value: y, configurable: true });

beforeEach(() => scrollTo(0));

// Each case gives the end of the test's name, the content of the page, and whether its reader
// counts as free. `data-focus` and `data-plays` are marks for the test body below.
test.each([
  ["looks at the top", "", true],
  ["has pressed a button", "<article><button data-focus>Like</button></article>", true],
  ["writes", "<article><textarea data-focus></textarea></article>", false],
  [
    "looks at what they write about",
    "<article><button data-focus></button><textarea></textarea></article>",
    false,
  ],
  ["has left what they were writing", "<article><textarea></textarea></article>", true],
  ["writes elsewhere on the page", "<article></article><input data-focus>", true],
  ["speaks into a dialog over the page", "<article></article><dialog open></dialog>", false],
  ["could play something", "<article><audio></audio></article>", true],
  ["plays something", "<article><audio data-plays></audio></article>", false],
])("whoever %s", (_, content, isFree) => {
  document.body.innerHTML = `<main>${content}</main>`;
  document.querySelector<HTMLElement>("[data-focus]")?.focus();
  const played = document.querySelector("[data-plays]");
  // jsdom plays no media, so `paused` is overridden on the element itself to make it look as if it
  // were playing.
  if (played) Object.defineProperty(played, "paused", { value: false });
  expect(isReaderFree()).toBe(isFree);
});

test("whoever reads on below is waited for, until nobody waits any more", async () => {
  document.body.innerHTML = "";
  vi.useFakeTimers();
  const free: string[] = [];
  const leaving = new AbortController();
  // Takes a whole controller and picks its signal; without one, the signal belongs to a controller
  // that nobody aborts.
  const wait = (name: string, { signal } = new AbortController()) =>
    void until(isReaderFree, signal).then(() => free.push(name));
  // The async variant also lets promise callbacks run between timers, so `free` is filled when it
  // returns. No scroll event is sent here: passing time alone must suffice.
  const look = () => vi.advanceTimersByTimeAsync(1000);
  scrollTo(900);
  wait("reader");
  wait("who leaves", leaving);
  await look();
  expect(free).toEqual([]);
  leaving.abort();
  await look();
  expect(free).toEqual(["who leaves"]);
  // A phone scrolls by some points whenever it is touched.
  scrollTo(6);
  await look();
  // An offset of 6 still counts as the top, whereas 900 did not.
  expect(free).toEqual(["who leaves", "reader"]);
  vi.useRealTimers();
});
