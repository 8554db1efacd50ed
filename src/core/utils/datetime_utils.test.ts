/*
 * Checks how dates and times are joined, compared with now and read from the service.
 */
import { expect, test } from "vitest";
import { dayjs } from "../../strings/dates";
import { datetimeInFuture, generateDatetime, gqlDateToLocal } from "./datetime_utils";

test("a date takes a time from another day", () => {
  const datetime = generateDatetime(dayjs("2026-02-02"), dayjs("2025-01-31T10:15"));
  expect(datetime?.format("YYYY-MM-DD HH:mm")).toBe("2026-02-02 10:15");
  expect(generateDatetime(dayjs("2026-02-02"), dayjs("nonsense"))).toBeUndefined();
});

test("what is scheduled needs a few minutes", () => {
  // Five and seven minutes lie on either side of MINIMUM_MINUTES_IN_FUTURE, which is 6.
  expect([5, 7].map((minutes) => datetimeInFuture(dayjs().add(minutes, "minute")))).toEqual([false, true]);
});

test("dates of the service are read as UTC", () => {
  // Holds where local time is four hours behind UTC in July.
  expect(gqlDateToLocal("2026-07-01T12:00:00").format("HH:mm")).toBe("08:00");
});
