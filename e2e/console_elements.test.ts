/*
 * Tries the console's controls on one page, with the keyboard, the mouse and at the end a finger.
 * What a control tells its owner is written into elements with test ids, which the tests poll
 * because the page reacts a little after the press. Tests take the page from the shared fixture,
 * except for those that need a clock or a touch screen of their own, which open one through the
 * workbench.
 */
import type { Page } from "playwright-core";
import { expectAccessible } from "./accessibility";
import { PHONE } from "./kivora";
import { expect, test } from "./shared_pages";

const ELEMENTS = "console/elements.tsx";

const button = (page: Page, name: string) => page.getByRole("button", { name, exact: true });
const textOf = (page: Page, testId: string) => page.getByTestId(testId).textContent();

test("everybody can use the elements", async ({ shared }) => {
  const page = await shared.open(ELEMENTS);
  // An accessibility check of a page that isn't drawn yet would find nothing to complain about.
  await page.getByPlaceholder("Enter your code").first().waitFor();
  await expectAccessible(page);
});

test("some faded buttons still count, others don't", async ({ shared }) => {
  const page = await shared.open(ELEMENTS);
  await button(page, "Faded back").click();
  // Without force, Playwright would wait for a disabled button to become enabled. The press is
  // made, and the last name told must still be that of the button before.
  await button(page, "Not yet").click({ force: true });
  await expect.poll(() => textOf(page, "pressed")).toBe("faded back");
});

test("a press anywhere on a bar counts once", async ({ shared }) => {
  const page = await shared.open(ELEMENTS);
  await page.getByText("3 unapproved posts").click({ force: true });
  await button(page, "Review").press("Enter");
  await button(page, "Approve All").last().click({ force: true });
  // The number is exact, so a press that counted for a button and again for the bar around it
  // would show here.
  await expect.poll(() => textOf(page, "presses")).toBe("2");
});

test("the star that counts takes the rating back", async ({ shared }) => {
  const page = await shared.open(ELEMENTS);
  // The name of the group is its rating and changes with each press, so the pattern leaves the
  // first number open. A locator for "3 out of 4" would lose the group as soon as the rating is
  // taken back.
  const stars = page.getByRole("group", { name: /out of 4/ }).first();
  await stars.getByRole("button", { name: "Rate 3 out of 4" }).click();
  await expect.poll(() => stars.getAttribute("aria-label")).toBe("3 out of 4");
  await stars.getByRole("button", { name: "Rate 3 out of 4" }).click();
  await expect.poll(() => stars.getAttribute("aria-label")).toBe("0 out of 4");
  // The label could be right while stars are still painted as filled, so both are checked.
  await expect.poll(() => stars.locator('[data-qa="kv-star-rating--filled"]').count()).toBe(0);
});

test("arrow keys go round in a menu, and Tab leaves it", async ({ shared }) => {
  const page = await shared.open(ELEMENTS);
  await button(page, "Open a menu").press("Enter");
  const menu = page.getByRole("dialog", { name: "Menu" });
  await menu.waitFor();
  // Counted from the first entry, up goes round to the last, down to the first again, and up to
  // the last, where Enter finds "Delete". A menu that stopped at its ends would finish on the
  // first entry.
  await page.keyboard.press("ArrowUp");
  await page.keyboard.press("ArrowDown");
  await page.keyboard.press("ArrowUp");
  await page.keyboard.press("Enter");
  await expect.poll(() => textOf(page, "tab")).toBe("Delete");
  await button(page, "Open a menu").press("Enter");
  await page.keyboard.press("Tab");
  // Tab has to take the whole menu away, not just move on to its next entry.
  await menu.waitFor({ state: "detached" });
});

test("a form says what is wrong when one sends it", async ({ shared }) => {
  const page = await shared.open(ELEMENTS);
  const form = page.getByRole("form", { name: "New account" });
  // "New Password" is also a part of "Confirm New Password". Without exact, the label would fit
  // two fields, and Playwright refuses to fill when it finds more than one.
  const field = (label: string) => form.getByLabel(label, { exact: true });
  await field("Email").fill("maya");
  await field("New Password").fill("short");
  await field("Confirm New Password").fill("short");
  // Three wrong fields are filled in by now, but nothing may be said before the form is sent,
  // which Enter in the last field does.
  expect(await form.getByText("Enter valid email address").count()).toBe(0);
  await field("Confirm New Password").press("Enter");
  await form.getByText("Enter valid email address").waitFor();
  await form.getByText("Your password must be at least 8 characters.").waitFor();
  // Sending moves the focus to the first field that is wrong. The email field is recognised by its
  // type.
  await expect.poll(() => page.evaluate(() => document.activeElement?.getAttribute("type"))).toBe("email");

  await field("Email").fill("maya@willowbrook.example");
  await field("New Password").fill("long enough");
  await field("Confirm New Password").fill("long enough");
  // Both passwords agreed until this line. Changing the first one must bring the message about the
  // second, without another attempt to send.
  await field("New Password").fill("another one");
  await form.getByText("Passwords must match").waitFor();
  await button(page, "Create Account").click();
  // The press with unequal passwords isn't counted, so the next one, with equal passwords, brings
  // the count to 1 and not to 2.
  await expect.poll(() => textOf(page, "sent")).toBe("0");
  await field("Confirm New Password").fill("another one");
  await button(page, "Create Account").click();
  await expect.poll(() => textOf(page, "sent")).toBe("1");
});

test("a code is told whenever it is whole", async ({ shared }) => {
  const page = await shared.open(ELEMENTS);
  const field = page.getByPlaceholder("Enter your code").first();
  await field.pressSequentially("12345");
  await expect.poll(() => textOf(page, "codes")).toBe("");
  // The sixth digit tells 123456. The seventh and its removal together tell it once more, not
  // twice. Emptying the field adds nothing, and " 654 321 " counts as 654321 because its spaces
  // are dropped.
  await field.press("6");
  await field.press("7");
  await field.press("Backspace");
  await field.fill("");
  await field.fill(" 654 321 ");
  await expect.poll(() => textOf(page, "codes")).toBe("123456,123456,654321");
});

test("web addresses are completed, and nothing else is a link", async ({ shared }) => {
  const page = await shared.open(ELEMENTS);
  const field = page.getByLabel("Website");
  await field.fill("willowbrook.example");
  await expect.poll(() => textOf(page, "website")).toBe("http://willowbrook.example");
  await expect.poll(() => field.inputValue()).toBe("willowbrook.example");
  await field.fill("javascript:alert(1)");
  await expect.poll(() => textOf(page, "website")).toBe("");
});

test("countries and regions come from their lists", async ({ shared }) => {
  const page = await shared.open(ELEMENTS);
  const place = page.getByTestId("place");
  const country = page.getByPlaceholder("Country");
  await country.focus();
  await page.getByRole("option", { name: "Fiji" }).waitFor();
  await page.keyboard.type("Can");
  // Typed letters don't overwrite the field: after "Can" it still shows the country chosen before,
  // until an option is clicked.
  await expect.poll(() => country.inputValue()).toBe("United States");
  await page.getByRole("option", { name: "Canada" }).click();
  await place.getByText(", Canada").waitFor();

  const region = page.getByPlaceholder("Province");
  // Tab goes on from the country to the region, whose list opens by focus alone. The field is
  // called "Province" for Canada and "Region" for Fiji, so each name is looked for after its
  // country is chosen.
  await page.keyboard.press("Tab");
  await page.getByRole("option", { name: "Quebec" }).waitFor();
  await page.keyboard.press("ArrowDown");
  await page.keyboard.press("Enter");
  await place.getByText("Quebec, Canada").waitFor();
  await expect.poll(() => region.evaluate((field) => field === document.activeElement)).toBe(true);

  await country.click();
  await page.getByRole("option", { name: "Fiji" }).click();
  // For Fiji the region is plain text that is typed in, and it is taken as it stands.
  await page.getByPlaceholder("Region").fill("Rotuma");
  await place.getByText("Rotuma, Fiji").waitFor();

  await button(page, "Open a dialog").click();
  const dialog = page.getByRole("dialog", { name: "Select Folders" });
  await dialog.getByPlaceholder("Country").click();
  await dialog.getByRole("option", { name: "Fiji" }).waitFor();
  // The first Escape belongs to the open list and the second to the dialog. The dialog is counted
  // only after the options are gone, since before that the key might not have taken effect yet.
  await page.keyboard.press("Escape");
  await dialog.getByRole("option").first().waitFor({ state: "detached" });
  await expect.poll(() => dialog.count()).toBe(1);
  await page.keyboard.press("Escape");
  await dialog.waitFor({ state: "detached" });
});

test("a recording plays in its place until something silences it", async ({ shared }) => {
  const page = await shared.open(ELEMENTS);
  await button(page, "Play Instructions (1:05)").press("Enter");
  const player = page.locator("audio").first();
  // A time above 0 shows that the sound really runs; the element alone could be there and stand
  // still.
  await page.waitForFunction(() => document.querySelector("audio")!.currentTime > 0);
  // The locator is looked up anew at each poll, so after the failure below the same function asks
  // about the new player.
  const hasFocus = () => player.evaluate((audio) => audio === document.activeElement);
  await expect.poll(hasFocus).toBe(true);
  // One that breaks off hands the keyboard to the new one, and not to the button beside it.
  await player.locator("source").last().dispatchEvent("error", { bubbles: false });
  // An error at the last source leaves no other to try. It brings an alert, which OK closes.
  await button(page, "OK").press("Enter");
  await expect.poll(hasFocus).toBe(true);
  await button(page, "Silence").click();
  await button(page, "Play Instructions (1:05)").click();
  await expect.poll(() => textOf(page, "plays")).toBe("1");
});

test("a journal that is empty says so, and one that is packed arrives", async ({ shared }) => {
  const page = await shared.open(ELEMENTS);
  // One reply serves both the request that starts the packing and the one that asks how far it is,
  // and "SUCCEED" ends the asking at once. Each call adds a route, and Playwright prefers the
  // newest, so the second call replaces the empty journal of the first.
  const download = async (download_url: string | null) => {
    const task = { task_info_id: "task.1", polling_interval: 1, status: "SUCCEED", result: { download_url } };
    const reply = { json: { status: "OK", response: task } };
    await page.route(/download_journal_zip|task_info\/poll/, (route) => route.fulfill(reply));
    await button(page, "Download a journal").press("Enter");
  };
  await download(null);
  await page.getByText("There are no items to download yet for Room 12!").waitFor();
  await button(page, "OK").click();
  // The wait begins before the press, because a request that is already gone would be missed.
  const asked = page.waitForRequest("**/journal.zip");
  await download("/journal.zip");
  await asked;
});

test("an activity is assigned at once, unless a time to come is chosen", async ({ workbench }) => {
  // The page gets the time zone of the test process, because secondsOf reads its times as local
  // ones here while the page does the same in the browser. Different zones would shift every
  // expected number.
  const page = await workbench.open(ELEMENTS, { timezoneId: process.env.TZ, hasOwnClock: true });
  await page.clock.setFixedTime(new Date("2026-10-14T09:07:00"));
  // The reload lets the page start under the fixed time.
  await page.reload();
  const reports = (time: string) => page.getByTestId("time").getByText(time, { exact: true }).waitFor();
  const secondsOf = (time: string) => String(new Date(time).getTime() / 1000);
  const later = page.getByLabel("Assign on a specific date and time");
  const date = page.getByRole("textbox", { name: "Date:" });
  await later.check();
  // Choosing the option alone changes nothing yet: the date it offers is today, which isn't a time
  // to come.
  await reports("at once");
  await expect.poll(() => date.inputValue()).toBe("Oct 14");
  await date.click();
  await date.fill("3/5/2027");
  // A new day keeps the time of day: 3/5/2027 is read as March 5 and joined with 09:07.
  await reports(secondsOf("2027-03-05T09:07:00"));
  await page.getByPlaceholder("Select Time").fill("2:30 pm");
  // Leaving the field settles the time, and 2:30 pm becomes 14:30 on the day chosen before.
  await page.keyboard.press("Tab");
  await reports(secondsOf("2027-03-05T14:30:00"));
  await expect.poll(() => date.inputValue()).toBe("Mar 05");
  await page.getByLabel("Assign Immediately").check();
  await reports("at once");
  // Reaching for the date is enough to switch from "at once" back to the later time.
  await page.getByRole("button", { name: "Select Date" }).click();
  await expect.poll(() => later.isChecked()).toBe(true);
});

/** A finger as the browser itself sees it. */
async function pullDown(page: Page, from: { x: number; y: number }, way: number): Promise<void> {
  const browser = await page.context().newCDPSession(page);
  // The share 0 is falsy and becomes the touchStart; the others are moves. With y at 50 and a way
  // of 100, the finger touches at 50 and moves to 70 and then 150.
  for (const part of [0, 0.2, 1]) {
    const touchPoints = [{ x: from.x, y: from.y + part * way }];
    await browser.send("Input.dispatchTouchEvent", { type: part ? "touchMove" : "touchStart", touchPoints });
  }
  // The finger is lifted by an end event without any points.
  await browser.send("Input.dispatchTouchEvent", { type: "touchEnd", touchPoints: [] });
}

test("a finger pulls a list to refresh it, and a dialog to close it", async ({ workbench }) => {
  // High enough to show everything: a page that is scrolled down scrolls back first.
  const page = await workbench.open(ELEMENTS, { ...PHONE, viewport: { width: 390, height: 6000 } });
  const list = page.getByTestId("refreshes");
  await pullDown(page, (await list.boundingBox())!, 100);
  await list.getByText("Refreshed 1 times").waitFor();

  // The page behind the dialog may stand anywhere.
  await page.setViewportSize(PHONE.viewport!);
  await page.evaluate(() => scrollTo(0, 500));
  await button(page, "Open a dialog").tap();
  const dialog = page.getByRole("dialog", { name: "Select Folders" });
  // The place of the title is measured once and used for both pulls, so the dialog has to slide
  // back after the first.
  const title = (await page.getByRole("heading", { name: "Select Folders" }).boundingBox())!;
  // The limit lies between the two pulls: 140 pixels leave the dialog open, and 160 close it.
  await pullDown(page, title, 140);
  await expect.poll(() => dialog.count()).toBe(1);
  await pullDown(page, title, 160);
  await dialog.waitFor({ state: "detached" });
});
