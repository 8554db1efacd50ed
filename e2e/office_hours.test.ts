/*
 * Sets, reads and removes a teacher's office hours through the settings, and opens the same dialog
 * from its introduction. Each step is checked twice, on the page and in the person's settings in
 * the database. Both tests first delete the seen hints of their teacher, so that a hint found
 * later was noted during the test.
 */
import { personSettings } from "../service/people/person_settings";
import { seenHints } from "../service/people/hints";
import { DEMO } from "../service/people/demo";
import { personRow } from "../service/people/rows";
import { expectAccessible } from "./accessibility";
import { expect, test } from "./kivora";
import { openAs } from "./sign_in";

test("a teacher sets office hours, reads them in the settings, and removes them", async ({ kivora }) => {
  const { db } = kivora.service;
  // Reads the row anew with each call, so the same function shows the hours after saving and
  // undefined after removal.
  const hours = () => personSettings(personRow(db, DEMO.teacher)!).office_hours;
  db.run("DELETE FROM seen_hint WHERE person_id = @teacher", { teacher: DEMO.teacher });
  const page = await openAs(kivora, "teacher", "/account_settings");
  const row = page.getByTestId(":open-office-hours-acct-settings");
  await row.click();
  await page.getByTestId(":set-office-hours-btn").click();
  const save = page.getByTestId(":save-office-hours");
  // No day is chosen yet, and without one there is nothing to save.
  await expect.poll(() => save.isDisabled()).toBe(true);
  await page.getByTestId(":edit-office-hours-day-friday").check();
  await page.getByTestId(":edit-office-hours-day-monday").check();
  await expectAccessible(page, "dialog");

  const end = page.getByTestId(":office_hours_end_timepicker");
  // The start stands at 7:00 AM already. An end at the same time is refused too, not just an
  // earlier one.
  await end.fill("7:00 AM");
  await end.press("Tab");
  await page.getByText("Hours must end after start time.").waitFor();
  await expect.poll(() => save.isDisabled()).toBe(true);
  await end.fill("3:30 PM");
  await end.press("Tab");
  await save.click();
  await page.getByTestId(":office-hours-day-range").getByText("Monday, Friday").waitFor();
  await page.getByTestId(":office-hours-time-range").getByText("7:00 AM to 3:30 PM").waitFor();
  // Days count from Monday as 0, so Friday is 4. They are stored in the order in which they were
  // ticked, Friday first, while the page shows Monday first. 3:30 PM is stored as 15:30.
  expect(hours()).toMatchObject({ start_time: "07:00", end_time: "15:30", active_days: [4, 0] });
  // Whoever has found them by themselves needs no introduction.
  await expect.poll(() => seenHints(db, DEMO.teacher)).toContain("TEACHER_OFFICE_HOURS");

  await page.getByRole("button", { name: "Back" }).click();
  await row.getByText("Office Hours (7:00 AM - 3:30 PM; Mon, Fri)").waitFor();
  await row.click();
  await page.getByTestId(":remove-office-hours").click();
  await page.getByTestId(":remove-office-hours-confirm").click();
  await page.getByTestId(":set-office-hours-btn").waitFor();
  expect(hours()).toBeUndefined();
});

test("a teacher hears of office hours once, and can set them at once", async ({ kivora }) => {
  const { db } = kivora.service;
  db.run("DELETE FROM seen_hint WHERE person_id = @teacher", { teacher: DEMO.coteacher });
  const page = await openAs(kivora, "coteacher", `/class/${DEMO.room12}`);
  await page.getByText("Introducing: Office Hours!").waitFor();
  await expectAccessible(page, "dialog");
  await page.getByTestId(":set-office-hours-from-intro").click();
  await page.getByTestId(":save-office-hours").waitFor();
  await expect.poll(() => seenHints(db, DEMO.coteacher)).toContain("TEACHER_OFFICE_HOURS");
});
