// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { watchNetwork } from "./network_monitor";
import { pollNetwork } from "./poll_network";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test("polling tells changes alone, and looks twice as often while offline", async () => {
  // False makes the check fail. The failure at 1000 halves the wait from 500 to 250, so the next
  // look comes at 1250. After that success the one due at 1750 never happens, as polling stops at
  // 1400.
  const replies = [true, true, false, true];
  const times: number[] = [];
  const start = Date.now();
  const heard: boolean[] = [];
  const stop = pollNetwork(
    (isOnline) => heard.push(isOnline),
    500,
    async () => {
      times.push(Date.now() - start);
      if (!replies.shift()) throw new Error("No reply");
    },
  );
  await vi.advanceTimersByTimeAsync(1400);
  stop();
  await vi.advanceTimersByTimeAsync(5000);
  expect(times).toEqual([0, 500, 1000, 1250]);
  expect(heard).toEqual([true, false, true]);
});

test("without a flag the browser is believed", () => {
  vi.spyOn(console, "info").mockImplementation(() => {});
  const heard: boolean[] = [];
  // Tells the browser's reading at once, before the getter is replaced below: that is the first
  // true.
  const stop = watchNetwork((isOnline) => heard.push(isOnline));
  vi.spyOn(navigator, "onLine", "get").mockReturnValue(false);
  window.dispatchEvent(new Event("offline"));
  stop();
  // Sent after the end, so it must add nothing to what was heard.
  window.dispatchEvent(new Event("offline"));
  expect(heard).toEqual([true, false]);
});
