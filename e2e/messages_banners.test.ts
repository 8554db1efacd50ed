/*
 * Opens conversations as families and teachers and checks the banners above them: when they
 * appear, what they say and when they go. The tests set office hours, roles or class membership
 * straight in the database, then look at the page either after a reload or while it stays open.
 */
import { changePersonSettings } from "../service/people/person_settings";
import { seenHints } from "../service/people/hints";
import { DEMO_CONVERSATIONS } from "../service/messaging/demo";
import { DEMO } from "../service/people/demo";
import { expect, PHONE, test } from "./kivora";
import { openAs } from "./sign_in";

test("a family hears that the teacher is off, and no more once she is back", async ({ kivora }) => {
  const { db } = kivora.service;
  // The hours cover the whole day, so the active days alone decide: none means always off, all
  // seven means always on.
  const hours = { start_time: "00:00", end_time: "24:00", timezone: "UTC" };
  changePersonSettings(db, DEMO.teacher, { office_hours: { ...hours, active_days: [] } });
  const page = await openAs(kivora, "family", "/family/feed", PHONE);
  await page.goto(`/c/${DEMO_CONVERSATIONS.direct}`);
  const banner = page.getByTestId(":office-hours-recipient-banner");
  await banner.getByText("It is outside Priya Raghunathan's office hours.").waitFor();
  changePersonSettings(db, DEMO.teacher, { office_hours: { ...hours, active_days: [0, 1, 2, 3, 4, 5, 6] } });
  await page.reload();
  // The messages must be on the page before the count, or a banner still to come would be missed.
  await page.getByText("Felix’s bean has its first leaves").last().waitFor();
  expect(await banner.count()).toBe(0);
});

test("banners tell who can't read and who can't answer", async ({ kivora }) => {
  const page = await openAs(kivora, "coteacher", "/");
  await page.goto("/c/");
  const banner = page.getByText("You can't send messages to students in some of your classes");
  await banner.waitFor();
  await page.getByRole("button", { name: "Close Banner" }).click();
  await banner.waitFor({ state: "detached" });
  // The reload must wait until the server has noted the closed banner; otherwise it could come
  // back.
  await expect
    .poll(() => seenHints(kivora.service.db, DEMO.coteacher))
    .toContain("MESSAGING_SHARED_DEVICE_TEACHER");
  await page.reload();
  await page.getByText("Playground").first().waitFor();
  expect(await banner.count()).toBe(0);

  const owner = await openAs(kivora, "teacher", "/");
  await owner.goto(`/c/${DEMO_CONVERSATIONS.announcement}`);
  await owner.getByText("Recipient names are hidden & only owners can send messages").waitFor();
});

test("a family that is writing sees at once that a teacher has left, and writes on", async ({ kivora }) => {
  const { db } = kivora.service;
  const office_hours = { start_time: "00:00", end_time: "24:00", timezone: "UTC", active_days: [] };
  changePersonSettings(db, DEMO.coteacher, { office_hours });
  const page = await openAs(kivora, "family", "/family/feed", PHONE);
  // With both teachers' names.
  await page.goto("/c/conv.group-4");
  const banner = page.getByTestId(":office-hours-recipient-banner");
  await banner.getByText("It is outside Jonas Lindqvist's office hours.").waitFor();
  const field = page.getByTestId(":msg-input-text");
  await field.pressSequentially("Dear tea");
  db.run("DELETE FROM person_role WHERE person_id = @id", { id: DEMO.coteacher });
  db.run("UPDATE class_member SET leave_date = 1 WHERE person_id = @id", { id: DEMO.coteacher });
  await banner.waitFor({ state: "detached" });
  // These keys go to whatever has the focus, not to the field by name. "Dear tea" becomes "Dear
  // teachers" only if the vanishing banner leaves focus and cursor where they were.
  await page.keyboard.type("chers");
  expect(await field.inputValue()).toBe("Dear teachers");
});
