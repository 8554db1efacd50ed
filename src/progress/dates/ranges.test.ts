/*
 * Checks the date arithmetic of the ranges module and the labels made from ranges. The clock
 * stands still on a morning in March 2026, since presets, firstMonths and the labels depend on
 * today. Cases are written as two days with a space between them; range reads that form and write
 * produces it, so a failure shows plain dates.
 */
import { afterEach, beforeAll, beforeEach, expect, test, vi } from "vitest";
import { loadi18nNamespaces, setUserLanguage } from "../../strings";
import type { DateRange } from "../data/date_range";
import { formatDateRangeLabel } from "../data/date_range_label";
import { firstMonths, pickDay, presets, stepRange } from "./ranges";

// Runs before the clock is faked for each test, so loading happens in real time.
beforeAll(loadi18nNamespaces);
beforeEach(() => {
  // Months count from 0, so this is March 11, a Wednesday.
  vi.useFakeTimers({ now: new Date(2026, 2, 11, 9) });
});
afterEach(() => vi.useRealTimers());

const range = (text: string): DateRange => {
  const [start = "", end = ""] = text.split(" ");
  return { start, end };
};
const write = ({ start, end }: DateRange) => `${start} ${end}`;
/**
 * January 12 falls inside a month, so a step back to January has something to cut.
 */
const bounds = range("2026-01-12 2026-04-30");

// A whole month steps to a whole month, from 31 days to 28 and back. Other ranges move by their
// length: March 22–31 is 10 days and leads to April 1–10. The 8 days from April 20 would lead to
// April 28 – May 5, and the bounds cut that at April 30.
test.each<[from: string, direction: 1 | -1, to: string]>([
  ["2026-03-01 2026-03-31", -1, "2026-02-01 2026-02-28"],
  ["2026-02-01 2026-02-28", 1, "2026-03-01 2026-03-31"],
  ["2026-03-08 2026-03-14", -1, "2026-03-01 2026-03-07"],
  // Across the night in which clocks change.
  ["2026-03-22 2026-03-31", 1, "2026-04-01 2026-04-10"],
  // Each end is cut alone.
  ["2026-02-01 2026-02-28", -1, "2026-01-12 2026-01-31"],
  ["2026-04-20 2026-04-27", 1, "2026-04-28 2026-04-30"],
])("from %s, a step of %i leads to %s", (from, direction, to) => {
  expect(write(stepRange(range(from), direction, bounds))).toBe(to);
});

test("two days make a range, and an earlier one begins anew", () => {
  let picking = pickDay({ range: range("2026-03-08 2026-03-14"), end: "start" }, "2026-03-10");
  picking = pickDay(picking, "2026-03-12");
  expect([write(picking.range), picking.end]).toEqual(["2026-03-10 2026-03-12", "start"]);
  // The end is set by hand to show that an earlier day starts a new range even when an end is
  // expected.
  picking = pickDay({ ...picking, end: "end" }, "2026-03-02");
  expect([write(picking.range), picking.end]).toEqual(["2026-03-02 2026-03-02", "end"]);
  // The same day again ends it there.
  expect(pickDay(picking, "2026-03-02").end).toBe("start");
});

test("weeks and months are whole", () => {
  // In the order this week, last week, this month, last month. The weeks run from Sunday to
  // Saturday here.
  expect(presets().map((preset) => write(preset.range))).toEqual([
    ...["2026-03-08 2026-03-14", "2026-03-01 2026-03-07"],
    ...["2026-03-01 2026-03-31", "2026-02-01 2026-02-28"],
  ]);
});

test("the calendars begin where the range is", () => {
  // The result is the month on the right. The current month stands there itself, a past one moves
  // to the left, and the first month of the bounds is kept on the left as well.
  expect(firstMonths(range("2026-03-08 2026-03-14"), bounds)).toBe("2026-03-01");
  expect(firstMonths(range("2026-02-08 2026-02-14"), bounds)).toBe("2026-03-01");
  expect(firstMonths(range("2026-01-12 2026-01-14"), bounds)).toBe("2026-02-01");
});

test.each([
  ["2026-03-01 2026-03-01", "Mar 1"],
  ["2026-01-03 2026-01-09", "Jan 3–9"],
  ["2025-01-03 2025-01-09", "Jan 3–9, 2025"],
  ["2026-03-29 2026-04-04", "Mar 29 – Apr 4"],
  ["2025-12-28 2026-01-03", "Dec 28, 2025 – Jan 3, 2026"],
])("%s reads %s", (days, label) => expect(formatDateRangeLabel(range(days))).toBe(label));

test("whoever writes the day first reads both months", async () => {
  // A function, so that each poll formats anew until the change of language has taken effect.
  const label = () => formatDateRangeLabel(range("2026-01-03 2026-01-09"));
  setUserLanguage("en-GB");
  await expect.poll(label).toBe("3 Jan – 9 Jan");
  setUserLanguage("en-US");
  await expect.poll(label).toBe("Jan 3–9");
});
