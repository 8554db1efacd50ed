/*
 * Checks how addresses become blog routes, and that a calendar day keeps one key in every tested
 * time zone.
 */
import { afterEach, expect, test } from "vitest";
import { findBlogRoute, pathAfterPassword, readBlogPath } from "./blog_router";
import { dayKey, filterOf, pathOfDay } from "./feed/blog_filter";

test("only the blog's own pages have a path", () => {
  expect(findBlogRoute("/student/person.a%2Fb/tag.1")?.params).toEqual({
    student_id: "person.a/b",
    folder_id: "tag.1",
  });
  expect(findBlogRoute("/class/12")).toBeUndefined();
  expect(["#!/item/1", "#/item/1", ""].map(readBlogPath)).toEqual(["/item/1", "/item/1", "/"]);
  // Only the first is a page to return to. The password page itself would ask again, and the
  // others match no route, so all of these lead to "/".
  const wanted = ["/folder/tag.1", "/password/%2F", "//elsewhere.test", "https://elsewhere.test", "%E0%A4%A"];
  expect(wanted.map(pathAfterPassword)).toEqual(["/folder/tag.1", "/", "/", "/", "/"]);
});

const { TZ } = process.env;
afterEach(() => void (process.env.TZ = TZ));

test.each(["Pacific/Auckland", "UTC", "America/Los_Angeles"])("a day is the same day in %s", (zone) => {
  process.env.TZ = zone;
  const [midnight, evening] = [new Date(2026, 2, 2), new Date(2026, 2, 2, 23, 30)];
  // Months count from 0, so this is 2 March: 1772409600. In Auckland local midnight falls on 1
  // March in UTC, yet the key stays the same.
  const second = Date.UTC(2026, 2, 2) / 1000;
  expect([dayKey(midnight), dayKey(evening)]).toEqual([second, second]);
  expect(filterOf(findBlogRoute(pathOfDay(evening))!)).toEqual({ day_timestamp: second });
});
