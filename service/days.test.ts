/*
 * Checks that the days of a zone start and end where its clock says, that counts by quarter hour
 * land on the right day, and that absurd clocks and language headers still give an answer.
 */
import { expect, test } from "vitest";
import { DAY, Days } from "./days";

const instant = (text: string) => Date.parse(text) / 1000;

test.each([
  // Summer and winter have their own midnights, whichever it is now.
  ["Pacific/Auckland", "2026-01-14T23:30+13:00", "2026-01-14", "2026-01-14T00:00+13:00", 24],
  ["Pacific/Auckland", "2026-07-14T23:30+12:00", "2026-07-14", "2026-07-14T00:00+12:00", 24],
  ["America/Los_Angeles", "2026-03-08T23:30-07:00", "2026-03-08", "2026-03-08T00:00-08:00", 23],
  ["Asia/Kathmandu", "2026-07-14T00:10+05:45", "2026-07-14", "2026-07-14T00:00+05:45", 24],
  // Here clocks go on at midnight: the day begins at one.
  ["Asia/Beirut", "2026-03-29T12:00+03:00", "2026-03-29", "2026-03-29T01:00+03:00", 23],
  // An older app names none.
  [undefined, "2026-07-14T23:30+02:00", "2026-07-14", "2026-07-14T00:00+02:00", 24],
  ["Nowhere", "2026-07-14T23:30+02:00", "2026-07-14", "2026-07-14T00:00+02:00", 24],
])("in %s, %s lies on %s", (zone, time, date, start, hours) => {
  const days = new Days({ zone, offset: 7200 });
  // A bare date is parsed as midnight UTC, so this is a whole number.
  const day = instant(date) / DAY;
  expect([days.dateOf(instant(time)), days.dayOf(instant(time))]).toEqual([date, day]);
  const end = instant(start) + hours * 3600;
  expect(days.spanOf(day)).toEqual({ start: instant(start), end });
  const quarters = [start, time].map((text) => ({ quarter: Math.floor(instant(text) / 900), count: 1 }));
  // The quarter that begins exactly at the end belongs to the next day, hence 5 there and 2 here.
  expect([...days.count([...quarters, { quarter: end / 900, count: 5 }])]).toEqual([
    [day, 2],
    [day + 1, 5],
  ]);
});

test("a clock that makes no sense is no failure", () => {
  // Intl throws on such times, so the limits in Days have to catch them.
  for (const value of [1e300, -1e300]) {
    const days = new Days({ offset: value });
    expect(days.dateOf(value)).toMatch(/^\d{4}-\d\d-\d\d$/);
    expect(days.spanOf(value).end).toBeTypeOf("number");
  }
});

// In "en_nonsense" the underscore counts as a word character, so no English tag matches and the
// day comes first.
test.each([
  [undefined, "March 5, 2026"],
  ["en-US,en;q=0.9", "March 5, 2026"],
  ["en-GB,en;q=0.9", "5 March 2026"],
  ["ar", "5 March 2026"],
  ["*", "March 5, 2026"],
  ["en_nonsense", "5 March 2026"],
])("whoever reads %s is told of %s", (languages, words) => {
  expect(new Days({ languages }).wordsFor(instant("2026-03-05T12:00Z"))).toBe(words);
});
