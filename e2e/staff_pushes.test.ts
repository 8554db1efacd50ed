/*
 * Takes a push through both halves of the support tool: one dialog chooses the users and writes a
 * task, the other looks that task up and sends it. The task's ID, read off the page, is what links
 * the two. On the way, invalid constraints and a missing role must be refused, and the outbox
 * finally shows what a teacher received.
 */
import type { Page } from "playwright-core";
import { expectAccessible } from "./accessibility";
import { expect, test } from "./kivora";
import { openAs } from "./sign_in";

const openTool = async (page: Page, title: string) => {
  await page.getByRole("button", { name: title, exact: true }).click();
  return page.getByRole("region", { name: title, exact: true });
};

test("staff write down who gets a push, and send it", async ({ kivora }) => {
  const page = await openAs(kivora, "staff", "/admin/user_support_tools");
  const tool = await openTool(page, "Send User Push");
  // Two links read "here": the first opens the search for users, the last the lookup of a task.
  // Their order in the text matters.
  await tool.getByText("here").first().click();
  const dialog = page.getByRole("dialog");
  const press = (name: string) => dialog.getByRole("button", { name }).click();

  await press("Search Users By Constraints");
  const constraints = dialog.getByRole("textbox", { name: "Constraints" });
  // Kept so that the preset constraints can be put back after the invalid ones.
  const typed = await constraints.inputValue();
  // Well-formed JSON, but an empty object is still refused as constraints.
  await constraints.fill("{}");
  await dialog.getByText("CONSTRAINTS SYNTAX INVALID").waitFor();
  await expectAccessible(page);
  await constraints.fill(typed);
  await press("Next >>");
  await dialog.getByText(/^There are total \d+ users/).waitFor();
  await expectAccessible(page);
  await press("Next >>");
  await press("Send to me!");
  const fault = page.getByRole("alertdialog");
  await fault.getByText("You must provide a user role.").waitFor();
  await fault.getByRole("button", { name: "OK" }).click();
  await dialog.getByRole("textbox", { name: "User Role" }).fill("teacher");
  await expectAccessible(page);
  await press("Generate CSV >>");
  const id = await dialog.getByText(/^task\./).textContent();
  await expectAccessible(page);
  await press("Done");
  // `dialog` matches whichever dialog is open, so the first must be gone before the second is
  // used.
  await dialog.waitFor({ state: "detached" });

  await tool.getByText("here").last().click();
  await dialog.getByRole("textbox", { name: "Enter a Task Info ID" }).fill(id!);
  await press("Lookup Task");
  await dialog.getByText("Not sent yet.").waitFor();
  await expectAccessible(page);
  await press("SEND PUSH >>");
  await dialog.getByText("Sent Count: 2").waitFor();
  await press("Done");
  expect(kivora.service.outbox.to("teacher@kivora.test")!.text).toMatch(/^Hi Priya/);
});
