/*
 * Checks `decideAccess` as a table: every route is tried with every visitor, and all the answers
 * for a route are compared at once. A visitor left out of a row is expected to be refused, so one
 * added to `VISITORS` has to be considered in each row.
 */
import { expect, test } from "vitest";
import { decideAccess, type Visitor } from "./access_decision";

/**
 * Without further arguments the current role is the only one. With them, `roles` holds just those:
 * the district admin has `currentRole` "org_admin" but only "district_admin" in `roles`.
 */
const person = (currentRole: string, ...roles: string[]): Visitor => ({
  isLoggedIn: true,
  roles: roles.length ? roles : [currentRole],
  currentRole,
  sessionType: "",
  isLtiSession: false,
});

/**
 * `nobody` needs its own empty `roles`, since `person("")` would give a list with an empty role in
 * it. The last two differ only in `isLtiSession`.
 */
const VISITORS = {
  nobody: { ...person(""), roles: [], isLoggedIn: false },
  student: person("student"),
  teacher: person("teacher"),
  teachingParent: person("parent", "parent", "teacher"),
  schoolAdmin: person("org_admin"),
  districtAdmin: person("org_admin", "district_admin"),
  staff: person("teacher", "teacher", "admin"),
  fromPlatform: { ...person("student"), sessionType: "session/lti_user" },
  inPlatform: { ...person("student"), sessionType: "session/lti_user", isLtiSession: true },
};

const INSTRUCTORS = ["teacher", "org_admin", "district_admin"];

/** For each route the role in which somebody goes on, "yes" without one, or nothing for who may not come in. */
test.each<
  [path: string, access: true | false | string[], outcome: Partial<Record<keyof typeof VISITORS, string>>]
>([
  [
    "/login",
    false,
    {
      nobody: "yes",
      student: "yes",
      teacher: "yes",
      teachingParent: "yes",
      schoolAdmin: "yes",
      districtAdmin: "yes",
      staff: "yes",
      fromPlatform: "outsideLaunch",
      inPlatform: "yes",
    },
  ],
  [
    "/post/new",
    true,
    {
      student: "yes",
      teacher: "yes",
      teachingParent: "yes",
      schoolAdmin: "yes",
      districtAdmin: "yes",
      staff: "yes",
      fromPlatform: "outsideLaunch",
      inPlatform: "yes",
    },
  ],
  [
    "/class/7",
    INSTRUCTORS,
    {
      teacher: "teacher",
      teachingParent: "teacher",
      schoolAdmin: "org_admin",
      districtAdmin: "org_admin",
      staff: "teacher",
      fromPlatform: "outsideLaunch",
    },
  ],
  ["/family/feed", ["parent"], { teachingParent: "parent", fromPlatform: "outsideLaunch" }],
  [
    "/district/1",
    ["district_admin", "admin"],
    { districtAdmin: "district_admin", staff: "admin", fromPlatform: "outsideLaunch" },
  ],
  ["/lti/login", false, Object.fromEntries(Object.keys(VISITORS).map((name) => [name, "yes"]))],
])("who may open %s", (path, access, outcome) => {
  // `true` asks for a login in whatever role, and a list asks for a login in one of its roles:
  // ["parent"] gives `requireLogin` true and `allowedRoles` ["parent"].
  const route = {
    path,
    requireLogin: access !== false,
    allowedRoles: Array.isArray(access) ? access : undefined,
  };
  // Refused visitors drop out. An allowed one stands with the role of the decision, or "yes"
  // without one; other decisions stand under their own name, such as "outsideLaunch".
  const decisions = Object.entries(VISITORS).flatMap(([name, visitor]) => {
    const decision = decideAccess(route, visitor);
    if (decision.is === "refused") return [];
    return [[name, decision.is === "allowed" ? (decision.role ?? "yes") : decision.is]];
  });
  expect(Object.fromEntries(decisions)).toEqual(outcome);
});
