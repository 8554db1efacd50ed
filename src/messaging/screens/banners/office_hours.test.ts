/*
 * Pins isOutsideOfficeHours to the edges of a working day: 08:00:00 and 16:00:00 still count as
 * inside, while a second before or after doesn't.
 */
import { expect, test } from "vitest";
import { isOutsideOfficeHours } from "./office_hours";

/**
 * Day 0 is Monday, so these hours leave out Saturday and Sunday.
 */
const HOURS = { startTime: "08:00", endTime: "16:00", activeDays: [0, 1, 2, 3, 4], timezone: "Asia/Tokyo" };

// The times carry no zone and are therefore parsed as local time, which is also what the function
// reads; the Tokyo timezone above has no part in the results.
test.each([
  ["Monday in the morning", "2026-12-28T07:59:59", true],
  ["Monday from the first minute", "2026-12-28T08:00:00", false],
  ["Monday to the last", "2026-12-28T16:00:00", false],
  ["Monday a second later", "2026-12-28T16:00:01", true],
  ["Friday", "2027-01-01T12:00:00", false],
  ["Sunday", "2026-12-27T12:00:00", true],
])("%s", (_, now, isOutside) => {
  expect(isOutsideOfficeHours(HOURS, new Date(now))).toBe(isOutside);
});
