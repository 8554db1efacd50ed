/*
 * Checks which typed texts are read as times, which times are offered and where a current time is
 * put among them. The tested functions build their results on the present day, so the clock is set
 * before each test and given back after it.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { dayjs } from "../../strings";
import { isValidTime, offeredTimes, parseTime, toEntry, withCurrentTime } from "./time_values";

beforeEach(() => {
  vi.useFakeTimers({ now: new Date("2026-03-10T09:00:00") });
});
afterEach(() => {
  vi.useRealTimers();
});

const today = (time: string) => new Date(`2026-03-10T${time}:00`);

// The hour takes as few digits as it can: "330" splits into 3 and 30, while "1530" must widen to
// 15. "25" fits the pattern but exceeds 23, and "7.3" lacks a second minute digit.
test.for([
  ["3:30 PM", "15:30"],
  ["3:30pm", "15:30"],
  ["15:30", "15:30"],
  ["1530", "15:30"],
  ["۱۵:۳۰", "15:30"],
  ["7.30", "07:30"],
  ["16.15", "16:15"],
  ["7 30 p.m.", "19:30"],
  ["3p", "15:00"],
  ["15h30", "15:30"],
  ["330", "03:30"],
  ["9", "09:00"],
  ["23", "23:00"],
  ["12:15 a.m.", "00:15"],
  ["12 PM", "12:00"],
  ["25", ""],
  ["10:75", ""],
  ["7.3", ""],
  ["after lunch", ""],
  ["", ""],
])("%j is %j", ([typed, time]) => {
  const parsed = parseTime(typed!);
  expect(isValidTime(parsed) ? dayjs(parsed).format("HH:mm") : "").toBe(time);
});

test("offers the day in steps, later than the earliest time", () => {
  expect(offeredTimes(30)).toHaveLength(48);
  expect(offeredTimes(30, today("23:00"))).toEqual([{ time: today("23:30"), text: "11:30 PM" }]);
});

// Where the clock skips an hour that day, 23 elapsed hours after midnight would already be the
// next day.
test("on the day that summer time begins, times stay those of the clock", () => {
  vi.setSystemTime(new Date("2026-03-08T09:00:00"));
  expect(offeredTimes(60).at(-1)!.text).toBe("11:00 PM");
});

test("the current time takes its place among the offered ones", () => {
  const texts = withCurrentTime(offeredTimes(30), today("10:10")).map(({ text }) => text);
  expect(texts.slice(20, 23)).toEqual(["10:00 AM", "10:10 AM", "10:30 AM"]);
  expect(withCurrentTime(offeredTimes(30), today("10:30"))).toHaveLength(48);
  expect(withCurrentTime(offeredTimes(30), new Date("2020-01-01T23:45:00")).at(-1)!.text).toBe(
    toEntry(today("23:45")).text,
  );
});
