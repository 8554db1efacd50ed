/*
 * Checks the design gallery's inputs, gestures and display pieces in a real browser. Input tests
 * act on a field, then read the text beside it that shows which value has arrived. Gestures go
 * through the DevTools protocol by way of `touch`, which turns lists of finger offsets into one
 * complete press. Waiting is done by `waitFor` and `expect.poll`, since the page redraws some time
 * after an action.
 */
import type { CDPSession, Page } from "playwright-core";
import { tapFast, tapTwice } from "./fast_presses";
import { PHONE } from "./kivora";
import { pass } from "./post_page";
import { expect, test } from "./shared_pages";

test("dates are picked with the keyboard, or typed", async ({ workbench }) => {
  const page = await workbench.open("design/gallery.tsx#inputs", { hasOwnClock: true });
  const values = page.getByTestId("values");
  // The calendar opens on the page's own today, so the clock is fixed before the field is pressed.
  // From Wednesday October 14, ArrowDown goes a week on to October 21, and PageDown a month on to
  // Saturday November 21.
  await page.clock.setFixedTime(new Date("2026-10-14T09:00:00"));
  await page.getByTestId(":date").press("Enter");
  await page.getByRole("button", { name: "Wednesday, October 14, 2026" }).press("ArrowDown");
  await page.keyboard.press("PageDown");
  await page.keyboard.press("Enter");
  await values.getByText("Sat Nov 21 2026").waitFor();
  // Closing the calendar has to give the focus back to the field, or keyboard users lose their
  // place.
  await expect
    .poll(() => page.evaluate(() => document.activeElement?.getAttribute("data-testid")))
    .toBe(":date");

  // A day without a year counts as no date yet. With the year, 3/5/2027 is read month first, as
  // March 5.
  await page.getByTestId(":typed-date").fill("3/5");
  await values.getByText("no date").waitFor();
  await page.getByTestId(":typed-date").fill("3/5/2027");
  await values.getByText("Fri Mar 05 2027").waitFor();
});

test("times are typed in many ways, and picked", async ({ workbench }) => {
  const page = await workbench.open("design/gallery.tsx#inputs");
  const [values, time] = [page.getByTestId("values"), page.getByTestId(":time")];
  await time.fill("1530");
  await time.press("Tab");
  await values.getByText("15:30:00").waitFor();
  // The field shows its own wording of the time, while the value underneath is 15:30:00.
  await expect.poll(() => time.inputValue()).toBe("3:30 PM");
  await time.click();
  await page.getByRole("option", { name: "4:30 PM" }).click();
  await values.getByText("16:30:00").waitFor();
  await time.fill("after lunch");
  await time.press("Tab");
  await values.getByText("Invalid Date").waitFor();
  // Text that can't be read as a time stays in the field, so that it can be corrected, though the
  // value is invalid.
  await expect.poll(() => time.inputValue()).toBe("after lunch");
});

/**
 * Offsets in pixels from the middle of the element, right and down being positive, not places on
 * the page.
 */
type Finger = [x: number, y: number];

/** Fingers as the browser itself sees them, from the middle of an element. */
async function touch(page: Page, testId: string, ...moves: Finger[][]): Promise<void> {
  // Measured once, before the first event: an element that moves or grows under the fingers
  // doesn't shift the later points.
  const box = (await page.getByTestId(testId).boundingBox())!;
  const browser: CDPSession = await page.context().newCDPSession(page);
  const [x, y] = [box.x + box.width / 2, box.y + box.height / 2];
  // The empty list added at the end lifts the fingers. Three moves thus send touchStart,
  // touchMove, touchMove and touchEnd. A finger's id is its index, so it must keep its place in
  // the list from move to move.
  for (const [index, fingers] of [...moves, []].entries()) {
    await browser.send("Input.dispatchTouchEvent", {
      type: index === 0 ? "touchStart" : fingers.length ? "touchMove" : "touchEnd",
      touchPoints: fingers.map(([right, down], id) => ({ id, x: x + right, y: y + down })),
    });
  }
}

test("fingers turn pages, refresh lists and enlarge pictures", async ({ workbench }) => {
  const page = await workbench.open("design/gallery.tsx#gestures", {
    ...PHONE,
    viewport: { width: 390, height: 1400 },
  });
  const news = page.getByTestId("news");
  await touch(page, "pages", [[0, 0]], [[-20, 2]], [[-60, 4]]);
  await news.getByText("Next page").waitFor();
  await touch(page, "swipeable", [[0, 0]], [[20, 2]], [[60, 4]]);
  await news.getByText("Right").waitFor();
  // A pull of 28 pixels is too short and leaves the news of the last swipe standing; 40 pixels are
  // enough to refresh.
  await touch(page, "pull", [[0, 0]], [[0, 12]], [[0, 28]]);
  await news.getByText("Right").waitFor();
  await touch(page, "pull", [[0, 0]], [[0, 12]], [[0, 40]]);
  await news.getByText("Pulled down").waitFor();

  const picture = page.getByTestId("zoom").getByRole("img");
  const whole = (await picture.boundingBox())!;
  await touch(
    page,
    "zoom",
    [
      [-20, 0],
      [20, 0],
    ],
    [
      [-30, 0],
      [30, 0],
    ],
    [
      [-200, 0],
      [200, 0],
    ],
  );
  await page.getByAltText("Enlarged").waitFor();
  // The fingers go from 40 to 400 pixels apart, ten times as far, yet the picture stops at three
  // times its width.
  expect((await picture.boundingBox())!.width).toBeCloseTo(3 * whole.width);
  // Dragging much too far to the right ends where the left edge of the picture meets its old
  // place, so no gap opens beside it.
  await touch(page, "zoom", [[0, 0]], [[900, 900]]);
  expect((await picture.boundingBox())!.x).toBeCloseTo(whole.x);
  await tapTwice(page.getByTestId("zoom"));
  await page.getByAltText("Whole").waitFor();
});

test("a child who taps ten times presses nothing that the first tap has uncovered", async ({ workbench }) => {
  const page = await workbench.open("design/gallery.tsx#inputs", { hasTouch: true });
  await page.evaluate(() => {
    // Both buttons lie on the same spot, and the one appended last, "first step", is on top. A
    // click removes the button it hits.
    for (const name of ["next step", "first step"]) {
      const button = document.createElement("button");
      button.textContent = name;
      button.style.cssText = "position: fixed; inset: 0 auto auto 0; z-index: 1; width: 200px; height: 100px";
      button.addEventListener("click", () => button.remove());
      document.body.append(button);
    }
  });
  const start = Date.now() / 1000;
  await tapFast(page, 100, 50, 5, start);
  // By then nothing covers the place any more.
  await pass(page, 600);
  // Told to the browser as taps six to ten, at 0.5 to 0.9 seconds after the start, so they
  // continue the row of the first five without a pause, although more time has really passed.
  await tapFast(page, 100, 50, 5, start + 0.5);
  await page.getByText("first step").waitFor({ state: "detached" });
  await page.getByText("next step").waitFor();
});

test("people who choose their own colours see what is chosen", async ({ shared }) => {
  const page = await shared.open("design/gallery.tsx#fields", { forcedColors: "active" });
  for (const role of ["checkbox", "radio", "switch"] as const) {
    // Compared as pixels: on and off must differ even when the browser replaces the page's
    // colours.
    const look = (checked: boolean) =>
      page.getByRole(role, { checked, disabled: false }).first().screenshot({ animations: "disabled" });
    expect((await look(true)).equals(await look(false)), role).toBe(false);
  }
  const list = await shared.open("design/gallery.tsx#display", { forcedColors: "active" });
  const current = list.getByRole("button", { name: "Class Journal" });
  await expect.poll(() => current.evaluate((row) => getComputedStyle(row).outlineStyle)).toBe("solid");
});
