/*
 * Checks how long the feed cache keeps a page and what empties it. Two clocks are in play:
 * lifetimes run on `Date`, which the tests move by hand, while requests and resets are compared on
 * the real `performance.now()`.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { callbacksService } from "../../core/callbacks/callbacks_service";
import { EVENTS } from "../../core/store/user_data";
import { getResponse, reset, setResponse } from "./feed_response_cache";

const room = { classId: "class.7", studentId: null, folderId: undefined, studentGroupId: null };
const feed = { items: [] };

beforeEach(() => {
  // The cache lives in its module, so pages of one test would otherwise reach the next.
  reset();
  vi.useFakeTimers({ toFake: ["Date"] });
});
afterEach(() => vi.useRealTimers());

test("a page lives as long as it was given", () => {
  setResponse("journal", room, feed, { timeToLive: 1000, askedAt: performance.now() });
  setResponse("journal", { classId: "class.8" }, feed, { timeToLive: undefined, askedAt: performance.now() });
  // The last millisecond still counts: a page kept for 1000 is found at 1000 and gone at 1001.
  vi.advanceTimersByTime(1000);
  expect(getResponse("journal", room)).toBe(feed);
  expect(getResponse("journal", { classId: "class.8" })).toBeUndefined();
  vi.advanceTimersByTime(1);
  expect(getResponse("journal", room)).toBeUndefined();
});

/**
 * Returns a function, so that the event is sent when the test calls `change` and not while the
 * table is built.
 */
const tell = (event: string) => () => callbacksService.notify(event);

test.each([
  ["a change of activities", () => reset(["prompts"]), { journal: true, prompts: false }],
  ["a new post", () => reset(), { journal: false, prompts: false }],
  ["a change of role", tell(EVENTS.CLEAR_ROLE_DATA), { journal: false, prompts: false }],
  ["a sign-out", tell(EVENTS.CLEAR_USER_DATA), { journal: false, prompts: false }],
])("after %s pages that may be out of date are gone, also those still on their way", (_, change, kept) => {
  // Taken once, before the change. The second `keep` therefore acts as a late reply to an old
  // request, which `setResponse` refuses for the caches that were reset.
  const askedAt = performance.now();
  const keep = () => {
    setResponse("journal", room, feed, { timeToLive: 1000, askedAt });
    setResponse("prompts", room, feed, { timeToLive: 1000, askedAt });
  };
  const found = () => ({
    journal: Boolean(getResponse("journal", room)),
    prompts: Boolean(getResponse("prompts", room)),
  });
  keep();
  change();
  expect(found()).toEqual(kept);
  keep();
  expect(found()).toEqual(kept);
});
