import type { CDPSession } from "playwright-core";
import { DEMO, DEMO_PASSWORD } from "../service/people/demo";
import { median, type Bench } from "./bench";
import { fillClass } from "./full_class";
import { watchScroll } from "./watch_scroll";

const JOURNAL = `#/class/${DEMO.room12}/display/feed`;
const ELSEWHERE = `#/class/${DEMO.readingClub}/display/feed`;
/** The rows of the list beside the journal. */
const STUDENTS = Array.from(
  { length: 9 },
  (_, index) => `[id="student-person.bench-${index + 1}"] > :first-child`,
);
const EVERYBODY = '[data-testid=":show-class-list"] > :first-child > :first-child';
const RUNS = 5;
/** Pixels a second: as one looks at each post, and as one looks for an old one. */
const READING = 800;
const LEAFING = 3000;
/** A page that does nothing misses one or two in a hundred as well, as each picture is kept. */
const MISSED = 3;

/** A teacher on a cheap tablet opens the journal of 5,000 posts, narrows it to a student, and scrolls. */
export default {
  name: "Journal of 5,000 posts in the browser",
  async run({ service, openSlowly }) {
    fillClass(service);
    const { page, devTools } = await openSlowly("/#/login?role=teacher");
    await page.getByLabel("Email").fill("teacher@kivora.test");
    await page.getByLabel("Password", { exact: true }).fill(DEMO_PASSWORD);
    await page.keyboard.press("Enter");
    await page.getByTestId(":navSummaryTitle").waitFor();
    await page.waitForTimeout(5000);

    const opened: number[] = [];
    for (let run = 0; run < RUNS; run++) {
      await page.evaluate((address) => (location.hash = address), ELSEWHERE);
      await page.waitForTimeout(1000);
      opened.push(await page.evaluate(showPosts, { address: JOURNAL }));
    }
    // The list of students comes after the posts.
    await page.locator(STUDENTS[0]!).waitFor();
    const filtered: number[] = [];
    for (const student of STUDENTS) {
      filtered.push(await page.evaluate(showPosts, { row: student }));
      await page.waitForTimeout(500);
    }
    await page.evaluate(showPosts, { row: EVERYBODY });
    await page.waitForTimeout(1000);

    await devTools.send("Performance.enable");
    // Past what stands above the posts.
    await watchScroll(page, devTools, READING);
    const before = await measure(devTools);
    const reading = await watchScroll(page, devTools, READING);
    const leafing = [];
    for (let run = 0; run < 3; run++) leafing.push(await watchScroll(page, devTools, LEAFING));
    const after = await measure(devTools);
    const cards = await page.evaluate(() => document.querySelectorAll("article").length);
    return [
      { what: "First posts of the journal", value: median(opened), unit: "ms", limit: 1000 },
      { what: "First posts of a student", value: median(filtered), unit: "ms", limit: 300 },
      {
        what: "Of 60 frames a second, missed while one reads along",
        value: reading.missed,
        unit: "%",
        limit: MISSED,
      },
      {
        what: "Of 60 frames a second, missed while one leafs fast",
        value: median(leafing.map(({ missed }) => missed)),
        unit: "%",
        limit: MISSED,
      },
      {
        what: "Part of the window without posts while one leafs fast",
        value: median(leafing.map(({ empty }) => empty)),
        unit: "%",
        limit: 1,
      },
      {
        what: "Longest task while one leafs fast",
        value: median(leafing.map(({ longestTask }) => longestTask)),
        unit: "ms",
        limit: 200,
      },
      { what: "Cards in the page", value: cards, unit: "", limit: 36 },
      {
        what: "Memory that 49,000 pixels of posts take",
        value: (after.JSHeapUsedSize! - before.JSHeapUsedSize!) / 1024 / 1024,
        unit: "MB",
        limit: 10,
      },
    ];
  },
} satisfies Bench;

/* What follows runs in the browser. */

/** Answers how long it took until the first post stood there with its pictures. */
async function showPosts({ address, row }: { address?: string; row?: string }): Promise<number> {
  const before = document.querySelector("article");
  const begin = performance.now();
  if (address) location.hash = address;
  if (row) document.querySelector<HTMLElement>(row)!.click();
  for (let isShown = false; !isShown && performance.now() - begin < 10_000;) {
    await new Promise(requestAnimationFrame);
    const post = document.querySelector("article");
    const pictures = [...(post?.querySelectorAll("img") ?? [])];
    isShown = Boolean(post) && post !== before && pictures.every(({ naturalWidth }) => naturalWidth);
  }
  return performance.now() - begin;
}

async function measure(devTools: CDPSession): Promise<Partial<Record<string, number>>> {
  await devTools.send("HeapProfiler.collectGarbage");
  const { metrics } = await devTools.send("Performance.getMetrics");
  return Object.fromEntries(metrics.map(({ name, value }) => [name, value]));
}
