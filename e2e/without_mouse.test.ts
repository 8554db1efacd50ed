import type { Page } from "playwright-core";
import { DEMO } from "../service/people/demo";
import { expectScreenAccessible } from "./accessibility";
import { expect, PHONE, test } from "./kivora";
import { openAs } from "./sign_in";

const focused = (page: Page) =>
  page.evaluate(() => document.activeElement?.ariaLabel ?? document.activeElement?.textContent);

test("a teacher opens an activity of the library with the keyboard, and comes back to its place", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "teacher", "/activities/library?my_library");
  const activity = page.frameLocator("#js-library-v2-iframe").getByRole("link", { name: "Watch the Moon" });
  await activity.press("Enter");
  await expect.poll(() => focused(page)).toBe("Watch the Moon");
  await page.goBack();
  await expect
    .poll(() => activity.evaluate((link) => document.activeElement === link && document.hasFocus()))
    .toBe(true);
});

test("who opens a dialog with the keyboard hears each of its pages, and goes on where they were", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}`);
  const activity = page.getByRole("button", { name: "In response to: A Bean Grows" });
  await activity.press("Enter");
  await page.getByRole("dialog", { name: "A Bean Grows" }).waitFor();
  await page.keyboard.press("Escape");
  await expect.poll(() => focused(page)).toContain("In response to: A Bean Grows");

  await page.goto("/#/account_settings");
  await page.getByRole("button", { name: /^Theme/ }).press("Enter");
  await expect.poll(() => focused(page)).toBe("Edit Theme");
});

/** Those that have much of what others are made of. */
const SCREENS: [path: string, ready: string][] = [
  [`/class/${DEMO.room12}`, "article"],
  [`/class/${DEMO.room12}/display/calendar`, "button[aria-pressed], [aria-label*=' post']"],
  [`/activities/class/${DEMO.room12}`, "article"],
  [`/blog/${DEMO.room12}`, "article"],
];

test("the busiest screens name all that stands on them", async ({ kivora }) => {
  const page = await openAs(kivora, "teacher", "/", PHONE);
  for (const [path, ready] of SCREENS) {
    await page.goto(`/#${path}`);
    await page.locator(ready).first().waitFor();
    await expectScreenAccessible(page);
  }
});
