/*
 * Stops the clock at 23:00 and checks `timeAgo` on both sides of its 36 hours: 41 hours back is
 * still one day.
 */
import { expect, test, vi } from "vitest";
import { timeAgo } from "./time_ago";

test.each([
  ["2026-05-06T22:00", "an hour ago"],
  ["2026-05-05T06:00", "a day ago"],
  ["2026-05-04T23:00", "2 days ago"],
  ["2026-05-01T23:30", "5 days ago"],
])("at eleven in the evening of 6 May, %s is %s", (date, words) => {
  vi.useFakeTimers({ now: new Date("2026-05-06T23:00") });
  expect(timeAgo(new Date(date).getTime() / 1000)).toBe(words);
  vi.useRealTimers();
});
