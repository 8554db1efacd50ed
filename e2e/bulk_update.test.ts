import { readFile } from "node:fs/promises";
import { expect, test } from "./kivora";
import { openAs } from "./sign_in";

const CLASSES = "/org/org.willowbrook-primary/classList";

test("an administrator renames a class in the file of all classes", async ({ kivora }) => {
  const page = await openAs(kivora, "schooladmin", CLASSES);
  await page.getByRole("button", { name: "Add or Edit Classes in Bulk" }).click();
  const updater = page.getByTestId(":org-rostering-options-dialog");
  await updater.getByRole("button", { name: "EDIT existing classes" }).click();
  const download = page.waitForEvent("download");
  await updater.getByTestId(":download-current-model-data-btn").click();
  const file = await download;
  expect(file.suggestedFilename()).toBe("Classes.csv");
  const text = await readFile(await file.path(), "utf8");
  expect(text).toContain("Room 12");

  await updater.getByRole("button", { name: "Continue" }).click();
  const chooser = page.waitForEvent("filechooser");
  await updater.getByTestId(":org-rostering-select-csv-btn").click();
  const edited = Buffer.from(text.replace("Room 12", "Room 14"));
  await (await chooser).setFiles({ name: "Classes.csv", mimeType: "text/csv", buffer: edited });
  await updater.getByTestId(":bulk-update-submit-btn").click();

  await updater.getByText("[row 3] Room 14: Class Name changed to Room 14").waitFor();
  const makeUpdates = updater.getByRole("button", { name: "Make Updates" });
  expect(await makeUpdates.isDisabled()).toBe(true);
  await updater.getByLabel(/I have reviewed all my changes to classes in Willowbrook Primary/).check();
  await makeUpdates.click();
  await page.getByText("Your class import has started!").waitFor();

  await expect
    .poll(() => kivora.service.outbox.to("schooladmin@kivora.test")?.subject)
    .toBe("Your class import is complete");
  await page.reload();
  await page.getByRole("link", { name: "Room 14" }).waitFor();
});
