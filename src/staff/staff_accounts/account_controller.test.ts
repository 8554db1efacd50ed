/*
 * Runs the account page's controller against a test console with a real service behind it, and
 * reads the granted roles straight from the database. It checks that a second save doesn't send
 * again what the first one had granted.
 */
import { when } from "mobx";
import { expect, test } from "vitest";
import { DEMO } from "../../../service/people/demo";
import { startTestConsole } from "../../console/test_console";

const { kivora } = await startTestConsole(["/"]);
/**
 * Imported dynamically because static imports would be evaluated before the console above has
 * started.
 */
const { openAccount } = await import("../../core/account/open_account");
const { accountStore } = await import("../../core/account/account_store");
const { loadDashboard } = await import("../../console/account/dashboard");
const { StaffAccountPage } = await import("./account_controller");
const { db } = kivora.service;

test("a right that a colleague has taken back doesn't return with the next one", async () => {
  await openAccount({ personId: DEMO.staffManager, authToken: kivora.as(DEMO.staffManager).token });
  await loadDashboard();
  expect(accountStore.isAdminManager()).toBe(true);
  const page = new StaffAccountPage({ pattern: "", params: { email: "teacher@kivora.test" } });
  await when(() => page.loaded.value !== undefined);
  const roles = () =>
    db.column("SELECT role FROM person_role WHERE person_id = @id AND role IN ('admin', 'superuser')", {
      id: DEMO.teacher,
    });
  page.change({ superuser: true });
  await page.save();
  expect(roles()).toEqual(["superuser"]);
  expect(page.result).toContain("is superuser");
  // Plays the colleague: the role goes behind the page's back, while the page still holds the
  // account with superuser ticked.
  db.remove("person_role", { person_id: DEMO.teacher, role: "superuser" });
  page.change({ admin: true });
  await page.save();
  expect(roles()).toEqual(["admin"]);
});
