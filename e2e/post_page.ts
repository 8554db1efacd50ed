import type { Page } from "playwright-core";

/** The steps of a post that is being made, as a person takes them. */

export async function beginPost(page: Page, classId: string, kind: string): Promise<void> {
  await page.goto(`/#/item/new/class/${classId}`);
  await page.getByTestId(`:choose-type-${kind}`).click();
}

/** The editor shows its page, and one can draw on it. */
export async function waitForCanvas(page: Page): Promise<void> {
  await page.locator('[data-testid=":green-check"]:not([aria-disabled])').waitFor();
}

export async function draw(page: Page, x = 400, y = 250): Promise<void> {
  await waitForCanvas(page);
  await page.mouse.move(x, y);
  await page.mouse.down();
  await page.mouse.move(x + 200, y + 120, { steps: 8 });
  await page.mouse.up();
}

/** The check button of the editor, and that of the steps after it. */
export const pressDone = (page: Page) => page.getByTestId(":green-check").click();
export const pressNext = (page: Page) =>
  page.getByRole("button", { name: "Save and go to next page" }).click();

/** The post is sent, and a class feed follows. */
export async function waitForFeed(page: Page): Promise<void> {
  await page.waitForURL(/#\/(student\/feed|class)\//);
}

export async function chooseFiles(
  page: Page,
  files: { name: string; mimeType: string; buffer: Buffer }[],
): Promise<void> {
  const chooser = page.waitForEvent("filechooser");
  await page.getByText("Select from Computer").click();
  await (await chooser).setFiles(files);
}
