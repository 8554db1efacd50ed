// @vitest-environment jsdom
import { expect, test } from "vitest";
import { backAtTop } from "./back_at_top";

test("whoever reads on below is waited for, until nobody waits any more", async () => {
  const scrollTo = async (y: number) => {
    // An own property stands in for real scrolling; it has to be configurable, or the next call
    // could not define it again.
    Object.defineProperty(window, "scrollY", { value: y, configurable: true });
    window.dispatchEvent(new Event("scroll"));
    // A timer runs after pending promise callbacks, so `reached` is up to date when this returns.
    await new Promise((done) => setTimeout(done));
  };
  const reached: string[] = [];
  const leaving = new AbortController();
  const wait = (name: string, signal = new AbortController().signal) =>
    void backAtTop(signal).then(() => reached.push(name));
  await scrollTo(900);
  wait("reader");
  wait("who leaves", leaving.signal);
  await scrollTo(300);
  expect(reached).toEqual([]);
  leaving.abort();
  // Still not at the top: only the aborted wait may have ended.
  await scrollTo(200);
  expect(reached).toEqual(["who leaves"]);
  await scrollTo(0);
  expect(reached).toEqual(["who leaves", "reader"]);
});
