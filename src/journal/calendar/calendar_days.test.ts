import { expect, test } from "vitest";
import { dayjs } from "../../strings";
import { buildMonth, buildWeek, readCounts } from "./calendar_days";

const noon = (date: string) => dayjs(`${date}T12:00`);
const draw = (weeks: ReturnType<typeof buildMonth>) =>
  weeks.map((week) => week.map((cell) => cell?.date ?? "-").join(" "));

test("a month has as many weeks as it needs, with Sunday first", () => {
  expect(draw(buildMonth(noon("2026-02-14"), {}))).toEqual([
    "1 2 3 4 5 6 7",
    "8 9 10 11 12 13 14",
    "15 16 17 18 19 20 21",
    "22 23 24 25 26 27 28",
  ]);
  // The clocks go forward on the eighth.
  expect(draw(buildMonth(noon("2025-03-31"), {}))).toEqual([
    "- - - - - - 1",
    "2 3 4 5 6 7 8",
    "9 10 11 12 13 14 15",
    "16 17 18 19 20 21 22",
    "23 24 25 26 27 28 29",
    "30 31 - - - - -",
  ]);
});

test("a week shows only the days of the open day's month, with the posts of each day", () => {
  // Midnight in UTC is still the evening before in New York, and means the day all the same.
  const counts = readCounts([{ timestamp: Date.UTC(2026, 6, 1) / 1000, count: 3 }]);
  const week = buildWeek(noon("2026-07-02"), counts);
  expect(week.map((cell) => cell && [cell.date, cell.count])).toEqual([
    ...[null, null, null],
    ...[1, 2, 3, 4].map((date) => [date, date === 1 ? 3 : 0]),
  ]);
});
