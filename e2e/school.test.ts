/*
 * Takes administrators and teachers through a school's dashboard: finding and archiving students,
 * joining a school, inviting a second administrator, changing settings and seeing the messages
 * move. The tests act through the page. They look behind it only for a link that was mailed or
 * settings that were saved, and to change the school's state while the page is open.
 */
import type { BrowserContextOptions } from "playwright-core";
import { expectAccessible } from "./accessibility";
import { expect, PHONE, test } from "./kivora";
import { openAs } from "./sign_in";

const SCHOOL = "/org/org.willowbrook-primary";
/**
 * Only the size differs; whatever else PHONE sets is kept.
 */
const SMALL_PHONE = { ...PHONE, viewport: { width: 375, height: 667 } };

test("an administrator finds students, and Back brings the same rows again", async ({ kivora }) => {
  const page = await openAs(kivora, "schooladmin", `${SCHOOL}/studentList?count=5`, {
    viewport: { width: 1280, height: 360 },
  });
  const names = () => page.locator("tbody td:first-child > div > a").allTextContents();
  // The double click presses the heading twice, after which the order starts from its far end,
  // with Yusuf.
  await page.getByRole("button", { name: "Student Name" }).dblclick();
  await expect.poll(async () => (await names())[0]).toMatch(/^Yusuf/);
  // This asks for more than the low window is likely to have, and the browser stops at the end of
  // the page.
  await page.evaluate(() => window.scrollTo(0, 1000));
  await page.getByRole("button", { name: "Page 2" }).click();
  await expect.poll(async () => (await names())[0]).not.toMatch(/^Yusuf/);
  // Row 0 is the header, so this is the first student. Had the new page of rows kept the old
  // scroll position, that row could lie above the window, with a y below zero.
  await expect.poll(async () => (await page.getByRole("row").nth(1).boundingBox())!.y).toBeGreaterThan(100);
  // Read only once the first name has changed, or these could still be the rows of the first page.
  const secondPage = await names();

  await page.getByRole("link", { name: secondPage[0] }).click();
  await page.waitForURL(/student\/person/);
  await page.goBack();
  await expect.poll(names).toEqual(secondPage);

  await expectAccessible(page);
  await page.getByRole("textbox", { name: "Name or ID or Email" }).fill("hana");
  await page.getByRole("button", { name: "Search", exact: true }).click();
  await expect.poll(names).toEqual(["Hana Sato"]);

  // On a phone the names stay in their place, and what the keys go to isn't hidden behind them.
  await page.setViewportSize(SMALL_PHONE.viewport);
  const left = await page.getByRole("button", { name: "Posts Added" }).evaluate((heading) => {
    // Scrolls the table's container until the heading starts at the left edge of the window, where
    // the column of names covers it. The focus then has to bring it out again, and its place is
    // measured after that.
    heading.closest("table")!.parentElement!.scrollBy(heading.getBoundingClientRect().left, 0);
    heading.focus();
    return heading.getBoundingClientRect().left;
  });
  const column = (await page.getByRole("columnheader").first().boundingBox())!;
  // With names from 0 to 150, for example, the heading must start at 150 or further right.
  expect(left).toBeGreaterThanOrEqual(column.x + column.width);
});

test("a school's table is ready for a search, but opens no keyboard over itself on phones", async ({
  kivora,
}) => {
  const isReady = async (device?: BrowserContextOptions) => {
    const page = await openAs(kivora, "schooladmin", `${SCHOOL}/studentList`, device);
    await page.getByRole("link", { name: "Hana Sato" }).waitFor();
    const field = page.getByRole("textbox", { name: "Name or ID or Email" });
    return field.evaluate((element) => element === document.activeElement);
  };
  // The first call has no device and so gets the usual window, where the field has the focus; on
  // the phone it must not.
  expect([await isReady(), await isReady(SMALL_PHONE)]).toEqual([true, false]);
});

test("an archived student leaves the table until archived ones show", async ({ kivora }) => {
  const page = await openAs(kivora, "schooladmin", `${SCHOOL}/studentList?searchTerm=dylan`);
  await page.getByRole("row", { name: "Dylan" }).getByRole("button", { name: "More options" }).click();
  await page.getByRole("menuitem", { name: "Archive Student" }).click();
  await page.getByRole("button", { name: "OK" }).click();
  // The search in the address leaves Dylan alone in the table, so an empty one means that he has
  // left it.
  await page.getByText("No Students Found").waitFor();
  await page.getByRole("switch", { name: /^Show \d+ Archived Students/ }).click();
  await page.getByRole("link", { name: "Dylan Nguyen (archived)" }).waitFor();
});

test("a teacher finds their school in the directory of all schools", async ({ kivora }) => {
  const page = await openAs(kivora, "newteacher", "/your_school", SMALL_PHONE);
  const dialog = page.getByRole("dialog");
  await dialog.getByRole("button", { name: "Find Your School" }).click();
  await dialog.getByRole("searchbox").fill("oak hill");
  await page.keyboard.press("Enter");
  await dialog.getByRole("button", { name: "Choose Oak Hill Elementary" }).click();
  await dialog.getByText("1 Teacher at your school").waitFor();
  await expectAccessible(page);
  // The school is still there after a reload, so the choice was stored and didn't just live in the
  // page.
  await page.reload();
  await dialog.getByRole("heading", { name: "Oak Hill Elementary" }).waitFor();
});

test("an administrator invites a teacher to administer the school, too", async ({ kivora }) => {
  const page = await openAs(kivora, "schooladmin", SCHOOL);
  await page.getByTestId(":org-settings-cog").click();
  await page.getByTestId(":manage-school-administrators").click();
  await page.getByTestId(":admin-email-textbox").fill("teacher@kivora.test");
  await page.getByTestId(":coadmin-invite-button").click();
  // Until the mail is there this is undefined, and the poll tries again.
  const invitation = () => kivora.service.outbox.to("teacher@kivora.test")?.link;
  await expect.poll(invitation).toContain("checkCoadminToken");

  const link = new URL(invitation()!);
  const invited = await kivora.open(`/${link.hash}`);
  // Whoever opens the link without being signed in is led to the sign-in first, which keeps the
  // way on in its address.
  await invited.waitForURL(/login.*continueUrl/);
  // Builds the address to which the link leads a signed-in teacher: "#/checkCoadminToken/ABC/xyz"
  // becomes "/org/ABC/accept_coadmin_invitation/xyz".
  const answerPath = link.hash.replace(
    /#\/checkCoadminToken\/([^/]+)\//,
    "/org/$1/accept_coadmin_invitation/",
  );
  const teacher = await openAs(kivora, "teacher", answerPath);
  await teacher
    .getByText("Margaret Doyle has invited you to become an admin of Willowbrook Primary")
    .waitFor();
  await teacher.getByRole("button", { name: "Yes" }).click();
  await teacher.getByRole("button", { name: "Go to your school" }).click();
  await teacher.getByRole("tab", { name: "Analytics" }).waitFor();
});

test("settings that one leaves ask first, and permissions can be set one after the other", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "schooladmin", SCHOOL);
  await page.getByRole("tab", { name: "Classes" }).click();
  const front = page.locator("dialog").last();
  await page.getByTestId(":org-settings-cog").click();
  const permissions = [/Portfolio History/, /Home Learning Codes/].map((name) => front.getByLabel(name));
  // The settings are read first, so that the test holds whichever way they stand at the start.
  const before = await Promise.all(permissions.map((permission) => permission.isChecked()));
  // The second is pressed without waiting for the first to be saved, and neither may undo the
  // other.
  for (const permission of permissions) await permission.click();
  const saved = () =>
    kivora.service.db.get(
      `SELECT settings ->> 'teacher_historic_data_access' AS history,
         settings ->> 'allow_home_student_login_code_generation' AS codes
       FROM org WHERE org_id = 'org.willowbrook-primary'`,
    );
  // SQLite's ->> gives a JSON boolean as 1 or 0. A permission that was on, for example, must now
  // read Number(!true), which is 0.
  await expect.poll(saved).toEqual({ history: Number(!before[0]), codes: Number(!before[1]) });

  await front.getByRole("button", { name: "Schoolwide Settings" }).click();
  const likes = front.getByLabel("Students can like");
  await likes.selectOption("Disabled");
  for (const leave of [() => page.keyboard.press("Escape"), () => page.goBack()]) {
    await leave();
    await front.getByText("Leave without saving?").waitFor();
    // This Escape closes only the question. The settings stay open behind it with the choice not
    // yet saved, whose value is "false" under the label "Disabled".
    await page.keyboard.press("Escape");
    await expect.poll(() => likes.inputValue()).toBe("false");
  }
  await front.getByRole("button", { name: "Back" }).click();
  await front.getByRole("button", { name: "Leave" }).click();
  await front.getByRole("button", { name: "Trusted Networks" }).waitFor();
  await page.keyboard.press("Escape");
  await front.waitFor({ state: "detached" });
});

test("the dashboard starts anew once the school's messages have moved", async ({ kivora }) => {
  const { db } = kivora.service;
  // json_patch merges, so the keys that aren't named keep their values.
  const setSchool = (settings: object) =>
    db.run(
      "UPDATE org SET settings = json_patch(settings, @settings) WHERE org_id = 'org.willowbrook-primary'",
      {
        settings: JSON.stringify(settings),
      },
    );
  setSchool({ messaging_gc_enabled: false, migration_to_gc_requested: true });
  const page = await openAs(kivora, "schooladmin", `${SCHOOL}/studentList`);
  await page.getByRole("button", { name: "Search", exact: true }).waitFor();
  // The mark lasts as long as this document does. Changing tabs within the app leaves it alone,
  // and only a fresh load of the page takes it away.
  await page.evaluate(() => document.body.setAttribute("data-before", ""));
  setSchool({ messaging_gc_enabled: true });
  // The next tab hears that the messages have moved, and the page starts anew with them.
  await page.getByRole("tab", { name: "Teachers" }).click();
  await page.waitForFunction(() => !document.body.hasAttribute("data-before"));
  await page.getByRole("row", { name: "Priya" }).getByRole("button", { name: "More options" }).click();
  await page.getByRole("menuitem", { name: "View Messages" }).waitFor();
});
