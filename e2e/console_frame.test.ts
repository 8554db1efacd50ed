/*
 * Checks what surrounds the console's screens: the menu, the header, the place of the keyboard
 * focus and the question about unsaved work. The tests change screens through the part of the
 * address behind "#" and recognise a screen by its text. Every test opens a page of its own,
 * because history, focus and window size carry over from step to step.
 */
import type { Page } from "playwright-core";
import { expectAccessible } from "./accessibility";
import { PHONE } from "./kivora";
import type { DeviceOptions } from "./chromium";
import { expect, test, type Workbench } from "./workbench";

async function openFrame(workbench: Workbench, options?: DeviceOptions): Promise<Page> {
  const page = await workbench.open("console/frame.tsx", options);
  // An address that changes before the first screen is there would be the first.
  await page.getByText("Home", { exact: true }).waitFor();
  return page;
}
/**
 * Setting the hash adds an entry to the history without loading the page again, and the steps back
 * below rely on that.
 */
const go = (page: Page, path: string) => page.evaluate((hash) => (location.hash = hash), path);
const path = (page: Page) => page.evaluate(() => location.hash);

test("nobody leaves an unsaved screen without being asked, whatever the way", async ({ workbench }) => {
  const page = await openFrame(workbench);
  await go(page, "/journal");
  await page.getByText("Journal", { exact: true }).waitFor();
  await go(page, "/editor");
  await page.getByText("Editor", { exact: true }).waitFor();

  const questions: string[] = [];
  let leaves = false;
  // Playwright dismisses dialogs by itself only while nobody listens; with this listener the page
  // stands still until it answers. The variable is read at each question, so changing it later
  // changes the next answer.
  page.on("dialog", async (dialog) => {
    questions.push(dialog.message());
    await (leaves ? dialog.accept() : dialog.dismiss());
  });
  await page.goBack();
  await expect.poll(() => questions.length).toBe(1);
  // The browser has already changed the address when the question comes, so a refusal has to put
  // the old one back.
  await expect.poll(() => path(page)).toBe("#/editor");
  await go(page, "/trail");
  await expect.poll(() => questions.length).toBe(2);
  await page.getByText("Editor", { exact: true }).waitFor();

  leaves = true;
  await go(page, "/trail");
  await page.getByText("Trail", { exact: true }).waitFor();
  // The editor must still be one step behind the trail, in spite of the two attempts that were
  // refused.
  await page.goBack();
  await page.getByText("Editor", { exact: true }).waitFor();
});

test("with the keyboard one begins at each new screen, skips the frame, and walks through the menu and out of it", async ({
  workbench,
}) => {
  const page = await openFrame(workbench, { viewport: { width: 1280, height: 800 } });
  await go(page, "/trail");
  await page.getByText("Trail", { exact: true }).waitFor();
  await go(page, "/journal");
  // The id names the element with the focus, and its text stands in where there is no id.
  const focused = () =>
    page.evaluate(() => document.activeElement?.id || document.activeElement?.textContent);
  await expect.poll(focused).toBe("main-content");
  await page.getByTestId(":webapp-nav-summary").focus();
  await page.getByRole("button", { name: "Skip to main content" }).press("Enter");
  await expect.poll(focused).toBe("main-content");

  await page.getByTestId(":webapp-nav-summary").focus();
  await page.keyboard.press("Enter");
  const menu = page.getByRole("dialog", { name: "Class Selector and Account Settings" });
  await menu.waitFor();
  // Tab may go round in the menu as often as it likes, but it must not reach the page behind it at
  // any step.
  for (let step = 0; step < 12; step++) {
    await page.keyboard.press("Tab");
    expect(await page.locator("#qv-page :focus").count()).toBe(0);
  }
  await page.keyboard.press("Escape");
  await menu.waitFor({ state: "detached" });
  // Closing gives the focus back to the button that shows the person's name, where the keyboard
  // was before.
  await expect.poll(focused).toContain("Priya Raghunathan");
});

test("the menu comes with the first screen, not while the sign-in page is still there", async ({
  workbench,
}) => {
  const page = await openFrame(workbench);
  const menu = page.getByTestId(":webapp-nav-summary");
  await menu.waitFor();
  await go(page, "/login");
  await page.getByText("Sign In").waitFor();
  await go(page, "/never");
  // One animation frame gives the page a chance to draw the menu. A count taken at once could be 0
  // merely because it came too early.
  await page.evaluate(() => new Promise(requestAnimationFrame));
  expect(await menu.count()).toBe(0);
  await go(page, "/journal");
  await menu.waitFor();
});

test("the menu marks the class on show, not one with a longer number", async ({ workbench }) => {
  const page = await openFrame(workbench);
  await go(page, "/class/class.12");
  await page.getByText("Class 12 feed").waitFor();
  await page.getByTestId(":webapp-nav-summary").click();
  await page.getByRole("button", { name: "Class 12" }).waitFor();
  // Comparing only the beginnings of ids would take class.1 for class.12. The whole list is
  // compared, so one mark too many fails.
  await expect.poll(() => page.locator("[aria-current=page]").allTextContents()).toEqual(["Class 12"]);
});

test("the header shows a title in the middle, or the steps that lead there", async ({ workbench }) => {
  for (const options of [PHONE, { viewport: { width: 1280, height: 800 } }]) {
    const page = await openFrame(workbench, options);
    await go(page, "/journal");
    const title = page.getByRole("heading", { name: "Room 12 Explorers" });
    // It is only waited for in the document, because in a wide window it has hardly any width and
    // wouldn't count as visible.
    await title.waitFor({ state: "attached" });
    const { width } = page.viewportSize()!;
    const box = async () => (await title.boundingBox())!;
    // How far the middle of the title is from the middle of the window: at x 95 and 200 wide in a
    // window of 390, it is 95 + 100 - 195 = 0.
    const offset = async () => {
      const { x, width: own } = await box();
      return Math.abs(x + own / 2 - width / 2);
    };
    // It moves until its font has come. Wide windows tell it in the panel of the class.
    if (width < 992) await expect.poll(offset).toBeLessThan(2);
    else expect((await box()).width).toBeLessThan(2);

    await go(page, "/trail");
    await page.getByText("Some posts are missing.").waitFor();
    await expectAccessible(page);
    // A document wider than the window would mean that something sticks out at the side.
    await expect.poll(() => page.evaluate(() => document.documentElement.scrollWidth)).toBe(width);
    // A step in the header is also a way to go: it leads to the journal, and the notice of the old
    // screen must not stay behind.
    await page.getByRole("button", { name: "Room 12" }).click();
    await page.getByText("Journal", { exact: true }).waitFor();
    await expect.poll(() => page.getByText("Some posts are missing.").count()).toBe(0);
  }
});
