/*
 * Checks two separate ways of telling who somebody is: by the role names they carry, and by the
 * lists of ids in their records.
 */
import { afterEach, expect, test, vi } from "vitest";
import { getOtherRoles, getRoles, isNonStaffUser, isStudentOnly, isTeacher } from "./roles";

// Otherwise the stubbed navigator would still be there for the next test.
afterEach(() => vi.unstubAllGlobals());

test("roles come in their own order, and district administrators act as administrators", () => {
  const all = ["parent", "student", "district_admin", "org_admin", "teacher", "support"];
  expect(getRoles(all)).toEqual(["teacher", "student", "parent", "org_admin"]);
  expect(getOtherRoles(all, "teacher")).toEqual(["student", "parent", "org_admin"]);
  // The same names now lose "org_admin", as the offered roles are worked out anew at each call.
  vi.stubGlobal("navigator", { userAgent: "KivoraAndroidWebview" });
  expect(getRoles(all)).toEqual(["teacher", "student", "parent"]);
});

test("former teachers are still teachers, and who administers a school is no mere student", () => {
  expect(isTeacher({ archived_teaches_ids: ["class.1"] })).toBe(true);
  const administrator = { attends_ids: ["class.1"], org_admin_org_ids: ["org.1"] };
  expect([isNonStaffUser(administrator), isStudentOnly(administrator)]).toEqual([false, false]);
  // An empty list of children counts like a missing one.
  expect(isStudentOnly({ attends_ids: ["class.1"], children_ids: [] })).toBe(true);
});
