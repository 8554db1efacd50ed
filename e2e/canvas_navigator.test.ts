import type { Page } from "playwright-core";
import { expect, test } from "./shared_pages";
import type { NavigatorWorkbench } from "./workbench/canvas/navigator";

declare const window: Window & NavigatorWorkbench;

// Of the map, which is 152 by 114 at the top left of the page.
const MIDDLE = { x: 98, y: 79 };

const zoom = (page: Page) => page.evaluate(() => window.manager.zoomPercentage);

/** The point of the page in the middle of the view. */
const shownPoint = (page: Page) =>
  page.evaluate(() => {
    const { tl, br } = window.canvas.vptCoords;
    return [Math.round((tl.x + br.x) / 2), Math.round((tl.y + br.y) / 2)];
  });

async function openNavigator(page: Page): Promise<void> {
  await page.evaluate(() => window.openMap());
  // While the map still opens, a press where it will be reaches the page below.
  await page.getByRole("button", { name: "Zoom in" }).hover({ trial: true });
}

test("its buttons zoom, and its map pans", async ({ shared }) => {
  const page = await shared.open("canvas/navigator.tsx");
  expect(await page.getByRole("button").count()).toBe(0);
  await openNavigator(page);
  const zoomIn = page.getByTestId(":zoom-in-button");
  await zoomIn.click();
  await zoomIn.click();
  expect([await zoom(page), await shownPoint(page)]).toEqual([2, [0, 0]]);

  // A tenth of the map is a tenth of the page.
  await page.mouse.move(MIDDLE.x, MIDDLE.y);
  await page.mouse.down();
  await page.mouse.move(MIDDLE.x + 15.2, MIDDLE.y, { steps: 3 });
  await page.mouse.up();
  const pageWidth = await page.evaluate(() => 1000 / window.manager.getVirtualDimensions().zoom);
  const [x, y] = await shownPoint(page);
  expect(Math.abs(x - pageWidth / 10)).toBeLessThan(3);
  expect(y).toBe(0);
});

test("two fingers on the map zoom in steps", async ({ shared }) => {
  const page = await shared.open("canvas/navigator.tsx", { hasTouch: true });
  await openNavigator(page);
  const device = await page.context().newCDPSession(page);
  const touch = async (type: "touchStart" | "touchMove" | "touchEnd", distance?: number) => {
    await device.send("Input.dispatchTouchEvent", {
      type,
      touchPoints: distance
        ? [-1, 1].map((side, id) => ({ x: MIDDLE.x + (side * distance) / 2, y: MIDDLE.y, id }))
        : [],
    });
    // Browsers make one movement of all that come before the next picture.
    await page.evaluate(() => new Promise(requestAnimationFrame));
  };
  await touch("touchStart", 40);
  await touch("touchMove", 41);
  await touch("touchMove", 60);
  await touch("touchEnd");
  await expect.poll(() => zoom(page)).toBeGreaterThan(1);
  await touch("touchStart", 60);
  await touch("touchMove", 59);
  await touch("touchMove", 20);
  await touch("touchMove", 10);
  await touch("touchEnd");
  await expect.poll(() => zoom(page)).toBe(1);
});

test("the wheel over it pans, with Ctrl it zooms", async ({ shared }) => {
  const page = await shared.open("canvas/navigator.tsx");
  await openNavigator(page);
  await page.mouse.move(MIDDLE.x, MIDDLE.y);
  await page.keyboard.down("Control");
  await page.mouse.wheel(0, -10);
  await page.keyboard.up("Control");
  await expect.poll(() => zoom(page)).toBe(1.5);
  await page.mouse.wheel(0, -40);
  await expect.poll(async () => (await shownPoint(page))[1] !== 0).toBe(true);
});
