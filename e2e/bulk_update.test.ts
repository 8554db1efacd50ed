/*
 * Checks how administrators add and edit classes and students with a CSV file. The tests go
 * through one dialog: choose to add or to edit, pick a file, submit it, look at the preview, tick
 * that it was reviewed, and make the updates. A preview outlives the dialog and a reload, and is
 * then reached by a button on the page. Whether an update is done is read from the mail in the
 * service's outbox, and only then is the list loaded again.
 */
import { readFile } from "node:fs/promises";
import { expectAccessible } from "./accessibility";
import { expect, PHONE, test } from "./kivora";
import { openAs } from "./sign_in";

const CLASSES = "/org/org.willowbrook-primary/classList";

test("an administrator renames a class in the file of all classes", async ({ kivora }) => {
  const page = await openAs(kivora, "schooladmin", CLASSES);
  await page.getByRole("button", { name: "Add or Edit Classes in Bulk" }).click();
  const updater = page.getByTestId(":org-rostering-options-dialog");
  await updater.getByRole("button", { name: "EDIT existing classes" }).click();
  // The wait begins before the click and is awaited after it, so that an event that comes at once
  // isn't missed. The file choosers and the new page below follow the same order.
  const download = page.waitForEvent("download");
  await updater.getByTestId(":download-current-model-data-btn").click();
  const file = await download;
  expect(file.suggestedFilename()).toBe("Classes.csv");
  const text = await readFile(await file.path(), "utf8");
  expect(text).toContain("Room 12");

  await updater.getByRole("button", { name: "Continue" }).click();
  const chooser = page.waitForEvent("filechooser");
  await updater.getByTestId(":org-rostering-select-csv-btn").click();
  // Replaces the first "Room 12" and leaves the rest of the download as it came, so the preview
  // has one change to show.
  const edited = Buffer.from(text.replace("Room 12", "Room 14"));
  await (await chooser).setFiles({ name: "Classes.csv", mimeType: "text/csv", buffer: edited });
  await updater.getByTestId(":bulk-update-submit-btn").click();

  const change = updater.getByText("[row 5] Room 12: Class Name changed to Room 14");
  await change.waitFor();
  // A preview that was left, on purpose or not, waits above the table.
  for (const leave of [
    () => updater.getByRole("button", { name: "close-icon" }).click(),
    () => page.reload(),
  ]) {
    // The first way closes the dialog and the second reloads the page. After both, the button must
    // bring back the same preview without another upload.
    await leave();
    await page.getByTestId(":bulk-update-csv-update-button").click();
    await change.waitFor();
  }
  const makeUpdates = updater.getByRole("button", { name: "Make Updates" });
  // Updates can't be made until the box below is ticked.
  await expect.poll(() => makeUpdates.isDisabled()).toBe(true);
  await updater.getByLabel(/I have reviewed all my changes to classes in Willowbrook Primary/).check();
  await makeUpdates.click();
  // The work goes on after the click. The mail tells that it is finished, so a reload before it
  // could still show the old name.
  await expect
    .poll(() => kivora.service.outbox.to("schooladmin@kivora.test")?.subject)
    .toBe("Your class import is complete");
  await page.reload();
  await page.getByRole("link", { name: "Room 14" }).waitFor();

  const classes = page.waitForEvent("download");
  await page.locator("section").getByRole("button", { name: "More options" }).first().click();
  await page.getByRole("menuitem", { name: "Download CSV of Class Rosters" }).click();
  expect(await readFile(await (await classes).path(), "utf8")).toContain("Room 14");
});

test("a preview waits for who has left, and keeps colleagues from changing the same", async ({ kivora }) => {
  const page = await openAs(kivora, "schooladmin", "/org/org.willowbrook-primary/studentList", PHONE);
  const openUpdater = "Add or Edit Students in Bulk";
  await page.getByRole("button", { name: openUpdater }).click();
  const updater = page.getByTestId(":org-rostering-options-dialog");
  await updater.getByRole("button", { name: "Add NEW students" }).click();
  // The template opens in a new page, so the context is asked for the event and not this page.
  const template = page.context().waitForEvent("page");
  await updater.getByTestId(":download-excel-template-btn").click();
  await template;
  await updater.getByRole("button", { name: "Continue" }).click();
  const chooser = page.waitForEvent("filechooser");
  await updater.getByTestId(":org-rostering-select-csv-btn").click();
  // Three rows with semicolons between the fields. The header counts as row 1, so Ida's "nowhere"
  // is the faulty email in row 4.
  const buffer = Buffer.from("First Name;Last Name;Email\nZoë;Adler;\nFelix;Marchetti;\nIda;Berg;nowhere\n");
  await (await chooser).setFiles({ name: "New students.csv", mimeType: "text/csv", buffer });
  // The preview isn't there before the administrator leaves.
  await page.route("**/api/task_info/poll*", () => {});
  await updater.getByTestId(":bulk-update-submit-btn").click();
  await updater.getByText("Uploading students files...").waitFor();
  await updater.getByRole("button", { name: "close-icon" }).click();
  await page.getByText("We'll send an email when the preview is ready.").waitFor();
  await page.getByTestId(":alert-confirm-button").click();

  // The colleague looks at the same school while the preview is pending, and is told whom to ask
  // instead of getting the dialog's choices.
  const colleague = await openAs(kivora, "districtadmin", "/org/org.willowbrook-primary/studentList");
  await colleague.getByText("Another Admin schooladmin@kivora.test is currently updating data").waitFor();
  await colleague.getByRole("button", { name: openUpdater }).click();
  await colleague.getByText("Contact schooladmin@kivora.test for more information").waitFor();

  // The handler above never answered the requests it caught. Without it they reach the service
  // again, and the reload makes the page ask anew.
  await page.unroute("**/api/task_info/poll*");
  await page.reload();
  await page.getByTestId(":bulk-update-csv-update-button").click();
  await updater.getByText("[row 4] Email: Please enter a valid email address.").waitFor();
  await updater.getByText("Felix Marchetti is at your school already.").waitFor();
  await expectAccessible(page, "dialog");
  // Going back from a preview first raises a question. Here the administrator returns to the
  // preview; the last test gives it up instead.
  await updater.getByRole("button", { name: "Back" }).click();
  await page.getByTestId(":org-rostering-continue-with-update-btn").click();
  await updater.getByLabel(/I have reviewed all my changes/).check();
  await updater.getByRole("button", { name: "Make Updates" }).click();
  await updater.waitFor({ state: "detached" });
  // Zoë and Felix are created, although the preview warned about Felix: that is a hint and no
  // error. Ida's row is the one left out.
  await expect
    .poll(() => kivora.service.outbox.to("schooladmin@kivora.test")?.text)
    .toBe("Updated: 0. Created: 2. Archived: 0.\nRows with errors in the preview, not imported: 1.");
  await page.reload();
  await page.getByRole("link", { name: "Zoë Adler" }).waitFor();
});

test("from the classes to the students that they lack, with a file that is none", async ({ kivora }) => {
  const page = await openAs(kivora, "schooladmin", CLASSES);
  await page.getByRole("button", { name: "Add or Edit Classes in Bulk" }).click();
  const updater = page.getByTestId(":org-rostering-options-dialog");
  await updater.getByRole("button", { name: "EDIT existing classes" }).click();
  await updater.getByRole("button", { name: "Students tab" }).click();
  await updater.getByRole("button", { name: "EDIT existing students" }).waitFor();
  // The link leads to the other list with the dialog still open, and the parameter for opening it
  // must not stay in the address.
  expect(page.url()).toMatch(/studentList/);
  expect(page.url()).not.toMatch(/openRosteringModal/);

  await updater.getByRole("button", { name: "Add NEW students" }).click();
  // The words only name the two steps that are passed; nothing is downloaded or edited here.
  for (const _ of ["template", "edit"]) await updater.getByRole("button", { name: "Continue" }).click();
  const chooser = page.waitForEvent("filechooser");
  await updater.getByTestId(":org-rostering-select-csv-btn").click();
  // Name and type both say CSV, so the page has to tell from the content that this is a workbook.
  await (
    await chooser
  ).setFiles({ name: "Book.csv", mimeType: "text/csv", buffer: Buffer.from("PK\x03\x04") });
  await updater.getByTestId(":bulk-update-submit-btn").click();
  await updater.getByRole("link", { name: "these instructions" }).waitFor();
  await updater.getByText("It is a workbook.").waitFor();
  await expect.poll(() => updater.getByRole("button", { name: "Make Updates" }).isDisabled()).toBe(true);
  await updater.getByRole("button", { name: "Back" }).click();
  // Leaving without the update leads back to the choice of a file, not out of the dialog.
  await page.getByTestId(":org-rostering-back-without-update-btn").click();
  await updater.getByTestId(":org-rostering-select-csv-btn").waitFor();
  await page.keyboard.press("Escape");
  await updater.waitFor({ state: "detached" });
});
