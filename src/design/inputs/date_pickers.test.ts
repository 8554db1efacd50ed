// @vitest-environment jsdom
import { expect, test } from "vitest";
import { dayjs, isDayFirst, setUserLanguage } from "../../strings";
import { parseDate } from "./date_pickers";

test.for([
  ["03/05/2027", "L", "2027-03-05"],
  ["3/5/2027 ", "L", "2027-03-05"],
  ["5.3.2027", "DD.MM.YYYY", "2027-03-05"],
  ["٣/٥/٢٠٢٧", "L", "2027-03-05"],
  ["Mar 5, 2027", "L", "2027-03-05"],
  ["5th march 2027", "L", "2027-03-05"],
  ["5. Mar 2027", "L", "2027-03-05"],
  ["2027-03-05", "L", "2027-03-05"],
  ["3/5/27", "L", "2027-03-05"],
  ["Mar 5", "L", "2027-03-05"],
  ["Feb 30, 2027", "L", ""],
  ["5 people 2027", "L", ""],
  ["3/5", "L", ""],
  ["3/5/20", "L", ""],
  ["02/30/2026", "L", ""],
  ["13/45/2027", "L", ""],
  ["tomorrow", "L", ""],
])("the date %j as %s is %j", ([text, format, date]) => {
  // Months count from 0, so the earliest day is December 30, 2026. "Mar 5" would lie before it in
  // 2026 and is therefore read as 2027.
  const parsed = parseDate(text!, format!, new Date(2026, 11, 30));
  expect(parsed ? dayjs(parsed).format("YYYY-MM-DD") : "").toBe(date);
});

test("what a field shows can be read back, also where the day comes first", async () => {
  setUserLanguage("en-GB");
  // The language takes effect some time after the call. Until then the month comes first, and
  // "5/3/27" would be May 3.
  await expect.poll(isDayFirst).toBe(true);
  const day = dayjs("2027-03-05");
  for (const format of ["L", "MMM DD YYYY"]) {
    expect(parseDate(day.format(format), format)).toEqual(day.toDate());
  }
  expect(parseDate("5/3/27", "L")).toEqual(day.toDate());
  // This form names the month, which the digits of "L" can't match, so the reading by name has to
  // take over.
  expect(parseDate(day.format("ll"), "L")).toEqual(day.toDate());
});
