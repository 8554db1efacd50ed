/*
 * Works the alert dialogs of one page in a real browser. Each test opens the page, presses the
 * button named after its case and meets the dialog that follows. Where a dialog is closed, its
 * answer is read from an output element behind it, so that its disappearance alone isn't enough.
 */
import type { Page } from "playwright-core";
import { expect, test, type Workbench } from "./workbench";

async function open(workbench: Workbench, name: string): Promise<Page> {
  const page = await workbench.open("console/alerts.tsx");
  await page.getByRole("button", { name, exact: true }).click();
  return page;
}

const dialog = (page: Page) => page.locator("dialog[open]");
const notes = (page: Page) => page.locator("main output").textContent();

test("a failure that is told twice is one alert", async ({ workbench }) => {
  const page = await open(workbench, "failure");
  await dialog(page).getByText("Ask Priya.").waitFor();
  await page.keyboard.press("Enter");
  // A second alert would still match after this one Enter, and the wait would run out.
  await dialog(page).waitFor({ state: "detached" });
  await expect.poll(() => notes(page)).toBe("undefined");
});

test("a long list says how much it leaves out", async ({ workbench }) => {
  const page = await open(workbench, "list");
  await expect
    .poll(() => dialog(page).getByRole("listitem").allTextContents())
    .toEqual(["Ada", "Ben and 2 more"]);
});

test("only the exact word deletes", async ({ workbench }) => {
  const page = await open(workbench, "typed");
  await page.keyboard.type("delete");
  await page.keyboard.press("Enter");
  // The lowercase word leaves the dialog open and its button disabled.
  await expect.poll(() => page.getByRole("button", { name: "Enter" }).isDisabled()).toBe(true);
  // Selecting everything lets the next word replace the first; otherwise the field would hold
  // "deleteDELETE".
  await page.keyboard.press("ControlOrMeta+A");
  await page.keyboard.type("DELETE");
  await page.keyboard.press("Enter");
  await dialog(page).waitFor({ state: "detached" });
  await expect.poll(() => notes(page)).toBe("DELETE");
});

test("a draft opens where somebody stopped, and no key throws it away", async ({ workbench }) => {
  const page = await open(workbench, "draft");
  await dialog(page).getByText("3 / 3").waitFor();
  // The pages go round: after 3 of 3 comes 1 of 3.
  await page.getByRole("button", { name: "Next Page" }).click();
  await dialog(page).getByText("1 / 3").waitFor();
  await dialog(page).getByText("2 images").waitFor();
  await dialog(page).getByText("1 audio caption", { exact: true }).waitFor();
  // If Escape closed the draft, there would be no Edit button to press.
  await page.keyboard.press("Escape");
  await page.getByRole("button", { name: "Edit" }).click();
  await dialog(page).waitFor({ state: "detached" });
  await expect.poll(() => notes(page)).toBe("edit");

  await page.getByRole("button", { name: "old draft" }).click();
  await dialog(page).getByText("1 / 3").waitFor();
});
