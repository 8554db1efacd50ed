import { afterEach, expect, test, vi } from "vitest";
import { dayjs } from "../../strings/dates";
import {
  datetimeInFuture,
  generateDatetime,
  getTimeIncrements,
  gqlDateToLocal,
  parseTime,
} from "./datetime_utils";

afterEach(() => vi.useRealTimers());

test("the day's times are the same on a day when the clocks change", () => {
  vi.useFakeTimers({ now: new Date("2026-11-01T12:00:00-05:00") });
  const times = getTimeIncrements(15).map((time) => time.format("HH:mm"));
  expect(times).toHaveLength(96);
  expect([times[0], times[12], times[95]]).toEqual(["00:00", "03:00", "23:45"]);
  expect(getTimeIncrements(7).at(-1)?.format("HH:mm")).toBe("23:55");
});

test.each([
  ["9:30 PM", "21:30"],
  ["9:30pm", "21:30"],
  ["12:05 am", "00:05"],
  ["09:30", "09:30"],
  ["2130", "21:30"],
  ["7", "07:00"],
  ["25:00", "Invalid Date"],
  ["soon", "Invalid Date"],
])("%s is read as %s", (text, time) => {
  expect(parseTime(text).format("HH:mm")).toBe(time);
});

test("a date takes a time from another day", () => {
  const datetime = generateDatetime(dayjs("2026-02-02"), dayjs("2025-01-31T10:15"));
  expect(datetime?.format("YYYY-MM-DD HH:mm")).toBe("2026-02-02 10:15");
  expect(generateDatetime(dayjs("2026-02-02"), dayjs("nonsense"))).toBeUndefined();
});

test("what is scheduled needs a few minutes", () => {
  expect([5, 7].map((minutes) => datetimeInFuture(dayjs().add(minutes, "minute")))).toEqual([false, true]);
});

test("dates of the service are read as UTC", () => {
  expect(gqlDateToLocal("2026-07-01T12:00:00").format("HH:mm")).toBe("08:00");
});
