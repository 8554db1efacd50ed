/*
 * Measures how much time passes between the click on the green check and the arrival at the class
 * feed, without the upload itself. After a single sign-in, each of the five runs draws a fresh
 * post at full processor speed, then slows the processor down and lets `finish` click and take the
 * time inside the browser. The median of the differences is held against a limit of 1000 ms.
 */
import type { Page } from "playwright-core";
import { DEMO, DEMO_PASSWORD } from "../service/people/demo";
import { median, type Bench } from "./bench";

const RUNS = 5;
const PAGES = 3;
const STROKES = 20;
/**
 * The text of the result says "four times" in words, so it has to change along with this number.
 */
const SLOWDOWN = 4;

/** From Done to the class feed, for a student on a cheap tablet who has drawn on three pages. */
export default {
  name: "Posting",
  async run(kivora) {
    const { page, devTools } = await kivora.openSlowly("/#/student/login");
    const slowDown = (rate: number) => devTools.send("Emulation.setCPUThrottlingRate", { rate });
    await page.setViewportSize({ width: 1024, height: 768 });
    await page.getByLabel("Email").fill("student@kivora.test");
    await page.getByLabel("Password", { exact: true }).fill(DEMO_PASSWORD);
    await page.keyboard.press("Enter");
    await page.getByTestId(":navSummaryTitle").waitFor();
    const times: number[] = [];
    for (let run = 0; run < RUNS; run++) {
      // Only what comes after Done is measured.
      await slowDown(1);
      await draw(page);
      await slowDown(SLOWDOWN);
      // Only the source of `finish` travels to the browser, so it can use nothing else of this
      // module. A total of 1500 ms with 900 ms of upload counts as 600.
      const { total, upload } = await page.evaluate(finish);
      times.push(total - upload);
    }
    const what = `Done to posted beyond the upload, ${PAGES} pages, four times slower processor`;
    return [{ what, value: median(times), unit: "ms", limit: 1000 }];
  },
} satisfies Bench;

async function draw(page: Page): Promise<void> {
  await page.goto(`/#/item/new/class/${DEMO.readingClub}`);
  await page.getByTestId(":choose-type-canvas").click();
  await waitForPage(page);
  for (let number = 1; number <= PAGES; number++) {
    for (let stroke = 0; stroke < STROKES; stroke++) {
      // The strokes start between 120 and 595 and end 40 lower, at 635 at most, within the
      // window's height of 768.
      const y = 120 + stroke * 25;
      await page.mouse.move(200, y);
      await page.mouse.down();
      await page.mouse.move(500, y + 40, { steps: 5 });
      await page.mouse.up();
    }
    if (number === PAGES) break;
    if (number === 1) await page.getByTestId(":view-multipage-nav").click();
    // A page can't be added by accident right after a stroke.
    await page.waitForTimeout(1000);
    await page.getByTestId(":add-page").click();
    await waitForPage(page);
  }
  await page.waitForTimeout(1000);
}

async function waitForPage(page: Page): Promise<void> {
  await page.locator('[data-testid=":green-check"]:not([aria-disabled])').waitFor();
}

/** Runs in the browser. */
async function finish(): Promise<{ total: number; upload: number }> {
  // The browser remembers 250 of them, and drops the next.
  performance.clearResourceTimings();
  const start = performance.now();
  document.querySelector<HTMLElement>('[data-testid=":green-check"]')!.click();
  while (!location.hash.includes("feed")) await new Promise(requestAnimationFrame);
  const total = performance.now() - start;
  // Takes the latest match. Without one, reading its duration below throws, and the run fails
  // instead of counting the upload as nothing.
  const upload = performance.getEntriesByType("resource").findLast(({ name }) => name.includes("add_zip"))!;
  return { total, upload: upload.duration };
}
