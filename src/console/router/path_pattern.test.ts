/*
 * Checks which paths a pattern takes and what it reads from them: optional and rest parameters, a
 * final slash, encoded slashes and a malformed escape, which stays as written. Null means no
 * match, while a match without parameters gives an empty object.
 */
import { expect, test } from "vitest";
import { PathPattern } from "./path_pattern";

test.each([
  ["/class/:classId/:studentId?", "/class/7", { classId: "7" }],
  ["/class/:classId/:studentId?", "/class/7/", { classId: "7" }],
  ["/class/:classId/:studentId?", "/class/7/a/b", null],
  [
    "/class/:classId/activities/:subpath*?",
    "/class/7/activities/calendar/week",
    { classId: "7", subpath: "calendar/week" },
  ],
  ["/class/:classId/activities/:subpath*?", "/class/7/activities", { classId: "7" }],
  ["/login/:continueUrl?", "/login/%2Fclass%2F7", { continueUrl: "/class/7" }],
  ["/login/:continueUrl?", "/login/100%", { continueUrl: "100%" }],
  ["/", "/", {}],
  ["/", "", {}],
  ["/inbox/family", "/Inbox/family", null],
])("%s on %s", (pattern, path, params) => {
  expect(new PathPattern(pattern).match(path)).toEqual(params);
});
