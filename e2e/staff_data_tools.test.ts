/*
 * Runs three tools of one support page in a row: moving an org to another data region, changing
 * records through CSV files, and overwriting an asset. openTool opens a tool and returns its
 * region, within which the later lookups search, and close acknowledges a message before the next
 * step. Effects the page doesn't show are read from the service's outbox, and the asset's name
 * comes straight from its database.
 */
import { DEMO } from "../service/people/demo";
import { expectAccessible } from "./accessibility";
import { expect, test } from "./kivora";
import { openAs } from "./sign_in";

test("staff move a school's data, change records by file and blank an asset", async ({ kivora }) => {
  const { db, outbox } = kivora.service;
  const page = await openAs(kivora, "staff", "/admin/user_support_tools");
  // The button and the region carry the same title, so one string finds both.
  const openTool = async (title: string) => {
    await page.getByRole("button", { name: title, exact: true }).click();
    return page.getByRole("region", { name: title, exact: true });
  };
  // Waiting for the message to vanish keeps it from covering the next step or being taken for a
  // later one.
  const close = async (words: string | RegExp) => {
    const alert = page.getByRole("alertdialog").filter({ hasText: words });
    await alert.getByRole("button", { name: "OK" }).click();
    await alert.waitFor({ state: "detached" });
  };

  const region = await openTool("Migrate Org Data Region");
  await region.getByRole("textbox", { name: "Org Id" }).fill(DEMO.school);
  await region.getByRole("combobox", { name: "New Data Region" }).selectOption("Canada");
  await region.getByRole("button", { name: "Migrate Org to Data Region" }).click();
  const question = page.getByRole("dialog", { name: "Please Confirm" });
  await question.getByText("from United States to Canada").waitFor();
  await expectAccessible(page);
  await question.getByRole("button", { name: "Update Data Region" }).click();
  await region.getByText("Success:").waitFor();

  const files = await openTool("CSV Bulk Data Tool");
  await expectAccessible(page);
  await files.getByRole("tab", { name: "Bulk Download Objects" }).click();
  const list = files.getByRole("textbox", { name: "Email addresses or IDs" });
  // A person and a class in one list: two types, so the download is refused.
  await list.fill(`${DEMO.teacher}\n${DEMO.room12}`);
  await files.getByRole("button", { name: "Download File" }).click();
  await close("Everything in the list must be of the same type.");
  // Now both are people, and the spaces around the first ID must do no harm.
  await list.fill(` ${DEMO.teacher} \n${DEMO.coteacher}`);
  await files.getByRole("button", { name: "Download File" }).click();
  await close("Your download has started");
  // Awaited after the click but created before it, or the event could be missed.
  const chooser = page.waitForEvent("filechooser");
  await files.getByRole("button", { name: "Upload CSV" }).click();
  // One row below the header, hence "Updated: 1" in the mail.
  const buffer = Buffer.from(`person_id,First Name\n${DEMO.teacher},Priyanka`);
  await (await chooser).setFiles({ name: "people.csv", mimeType: "text/csv", buffer });
  await close("Your import has started");
  await expect.poll(() => outbox.to("staff@kivora.test")?.text).toMatch(/^Updated: 1/);

  const assets = await openTool("Asset Overwrite Tool");
  const { name } = db.get<{ name: string }>("SELECT name FROM item_file WHERE name LIKE '%.jpg' LIMIT 1")!;
  await assets.getByRole("textbox", { name: "Object or Asset ID" }).fill(name);
  await page.keyboard.press("Enter");
  await assets.getByRole("button", { name: "Overwrite and Remove Asset" }).click();
  const typed = page.getByRole("dialog").getByRole("textbox");
  const enter = page.getByRole("dialog").getByRole("button", { name: "Enter" });
  // Case counts: the capital letter leaves the button disabled, and the lower-case word enables
  // it.
  await typed.fill("Overwrite");
  await expect.poll(() => enter.isDisabled()).toBe(true);
  await typed.fill("overwrite");
  await enter.click();
  await expect.poll(() => outbox.to("engineering@kivora.test")?.text).toContain(name);
});
