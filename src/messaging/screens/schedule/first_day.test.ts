/*
 * Checks which day firstDay returns late on the last evening of a year, where the next day also
 * changes month and year. Only Date is faked, and restored after each test.
 */
import { afterEach, expect, test, vi } from "vitest";
import { firstDay } from "./first_day";

afterEach(() => void vi.useRealTimers());

test.each([
  { now: "23:10", mayType: false, day: 31 },
  { now: "23:40", mayType: false, day: 1 },
  { now: "23:40", mayType: true, day: 31 },
  { now: "23:57", mayType: false, day: 1 },
  { now: "23:57", mayType: true, day: 1 },
])("the first day to send something has a time left: at $now, typed $mayType", ({ now, mayType, day }) => {
  vi.useFakeTimers({ now: new Date(`2026-12-31T${now}:00`), toFake: ["Date"] });
  expect(firstDay(mayType).getDate()).toBe(day);
});
