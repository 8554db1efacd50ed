/*
 * Runs sample addresses through the real `routeTable` to show that its order holds: each has to
 * reach its own entry and not a more general one further down.
 */
import { expect, test } from "vitest";
import { readSearch } from "../console/router/search";
import { matchPath } from "../core/routing/match_path";
import { routeTable } from "./route_table";

/**
 * `Object.keys` keeps the order in which these strings were added, so `find` below tries the
 * patterns as the table lists them.
 */
const patterns = Object.keys(routeTable);
const match = (path: string, pattern: string) => matchPath(path, { path: pattern, exact: true });

/** The first pattern that fits, or where its route leads on to. */
function open(address: string): string | undefined {
  const [path = "", search = ""] = address.split("?");
  const pattern = patterns.find((each) => match(path, each));
  const route = pattern && routeTable[pattern];
  // A redirect is followed for one step only, so its expected place is an address, while that of a
  // screen is its pattern. Without a fit the result is undefined.
  return route && "redirectTo" in route
    ? route.redirectTo(match(path, pattern!)!.params, readSearch(search))
    : pattern;
}

test.each([
  ["/class/7/activities", "/class/7/activities/calendar"],
  ["/class/7/progress-dashboard/", "/class/7/progress-dashboard/activities"],
  ["/class/7/skills", "/class/7/progress-dashboard/skills"],
  ["/class/7/activities/list", "/class/:classId/activities/:subpath*?"],
  ["/class/7/printRozoruvivPoster", "/class/:classId/printRozoruvivPoster"],
  ["/class/7/person.1", "/class/:classId/:studentId?"],
  ["/org/download_app", "/org/download_app"],
  ["/org/5/unknown_students", "/org/:orgId/unknown_students"],
  ["/org/5/teachers", "/org/:orgId/:view?"],
  ["/activities/library/prompt/9?community", "/activities/library?promptId=9&community"],
  ["/activities/library/prompt/", "/activities/library"],
  ["/activities", "/activities/library"],
  ["/invite-families/3", "/invite_families/3"],
  ["/invite-families", "/invite_families/"],
  ["/nowhere", undefined],
])("%s", (address, place) => {
  expect(open(address)).toBe(place);
});
