/*
 * Drives the pen bar and the colour slider of a canvas in a real browser and checks what they
 * report. The tests open the same workbench page at tablet size, press or drag, then read the
 * reports that the page gathers in window.calls. Reading empties that list, so each expectation
 * covers just what happened since the previous reading. What the bar shows is polled where it may
 * change a moment later.
 */
import type { Page } from "playwright-core";
import { expect, test } from "./shared_pages";
import type { PensWorkbench } from "./workbench/canvas/pens";

declare const window: Window & PensWorkbench;

const TABLET = { viewport: { width: 1024, height: 768 } };

/** What the tools reported since the last look. */
const calls = (page: Page) => page.evaluate(() => window.calls.splice(0));

test("pressing a pen chooses it, pressing it again offers its sizes", async ({ shared }) => {
  const page = await shared.open("canvas/pens.tsx", TABLET);
  const pen = page.getByRole("option", { name: "Pen", exact: true });
  const sizes = page.getByTestId(":pen-size-select");
  await pen.click();
  // The first press reports the pen and opens nothing.
  expect([await calls(page), await sizes.count()]).toEqual([[["pen", "pen"]], 0]);
  await pen.click();
  await expect.poll(() => sizes.getByRole("option").count()).toBe(5);
  await page.getByTestId(":large-pen").click();
  expect([await calls(page), await sizes.count()]).toEqual([[["size", 40]], 0]);

  await pen.click();
  // A press on the empty canvas closes the sizes without choosing one.
  await page.mouse.click(300, 300);
  await expect.poll(() => sizes.count()).toBe(0);

  // Its foot, too, where one may draw between the tools.
  await page.evaluate(() => window.show({ allowInteractionBehindPens: true }));
  const { x, width } = (await pen.boundingBox())!;
  // The viewport is 768 high, so 765 lies 3 pixels above its lower end, below the middle of the
  // pen.
  await page.mouse.click(x + width / 2, 765);
  await expect.poll(() => sizes.count()).toBe(1);

  const eraser = page.getByTestId(":eraser-tool");
  await eraser.click();
  await eraser.click();
  await page.getByText("Erase Drawing").click();
  // No report of the pen comes first: pressing the chosen pen again only toggled its sizes.
  expect(await calls(page)).toEqual([["pen", "eraser"], ["eraseAll"]]);

  const hand = page.getByTestId(":hand-tool");
  await hand.click();
  await hand.click();
  await expect.poll(() => sizes.count()).toBe(0);
});

test("the pens step aside for a stroke that passes over them", async ({ shared }) => {
  const page = await shared.open("canvas/pens.tsx", TABLET);
  const hit = () =>
    page.evaluate(() => document.elementFromPoint(512, 740)?.closest("[role=listbox]") !== null);
  await expect.poll(hit).toBe(true);
  await page.mouse.move(512, 400);
  await page.mouse.down();
  // The button stays down until the bar has been checked. The steps end at about 513, 627 and 740,
  // the last one over the bar.
  await page.mouse.move(512, 740, { steps: 3 });
  await expect.poll(hit).toBe(false);
  await page.mouse.up();
  await expect.poll(hit).toBe(true);
});

test("without the pointer tool, its user gets the pen", async ({ shared }) => {
  const page = await shared.open("canvas/pens.tsx", TABLET);
  await page.evaluate(() => window.show({ shouldShowPointerTool: true }));
  await page.getByTestId(":pointer-tool").click();
  await page.evaluate(() => window.show({ shouldShowPointerTool: false }));
  const pen = page.getByTestId(":pen-tool");
  await expect.poll(() => pen.getAttribute("aria-selected")).toBe("true");
});

test("colours are tried along the way and chosen on release, by finger and by key", async ({ shared }) => {
  const page = await shared.open("canvas/pens.tsx", TABLET);
  const slider = page.getByRole("slider", { name: "Color Selector" });
  await slider.waitFor();
  // The bar begins 20 below the slider's top, at 80, and is 420 high.
  await page.mouse.move(988, 130);
  await page.mouse.down();
  // The drag ends above the bar, so the value has to stop at its upper limit, 100.
  await page.mouse.move(988, 20, { steps: 2 });
  await page.mouse.up();
  const dragged = await calls(page);
  expect(dragged.slice(0, -1).every(([name]) => name === "preview")).toBe(true);
  expect(dragged.at(-1)).toEqual(["select", "rgba(245,254,24,1)", "bright yellow"]);
  await expect.poll(() => slider.getAttribute("aria-valuenow")).toBe("100");

  await slider.press("ArrowDown");
  const stepped = await calls(page);
  expect(stepped.map(([name]) => name)).toEqual(["preview", "cancel", "select"]);
  // A key tries a colour, takes the trial back and then chooses that same colour.
  expect(stepped[2][1]).toBe(stepped[0][1]);
  await expect.poll(() => slider.getAttribute("aria-valuetext")).toBe("light yellow");
});
