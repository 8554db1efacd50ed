import type { CDPSession } from "playwright-core";
import { DEMO, DEMO_PASSWORD } from "../service/school/demo";
import { median, percentile, type Bench } from "./bench";
import { fillClass } from "./full_class";

const JOURNAL = `#/class/${DEMO.room12}/display/feed`;
const ELSEWHERE = `#/class/${DEMO.readingClub}/display/feed`;
const STUDENTS = ["Student 1", "Student 2", "Student 3", "Student 4", "Student 5"];
const RUNS = 5;
/** Of 12 pixels each, as fast as one reads along. */
const FRAMES = 600;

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
    const filtered: number[] = [];
    for (const student of STUDENTS) {
      filtered.push(await page.evaluate(showPosts, { row: student }));
      await page.waitForTimeout(500);
    }
    await page.evaluate(showPosts, { row: "Class Journal" });
    await page.waitForTimeout(1000);

    await devTools.send("Performance.enable");
    await page.evaluate(scroll, FRAMES);
    const before = await measure(devTools);
    const frames = await page.evaluate(scroll, FRAMES);
    for (let round = 0; round < 4; round++) frames.push(...(await page.evaluate(scroll, FRAMES)));
    const after = await measure(devTools);
    const cards = await page.evaluate(() => document.querySelectorAll("article").length);
    await page.setContent(await page.evaluate(copyPosts));
    await page.waitForTimeout(2000);
    // Where the processor has to do the work of a graphics card, even a still page misses frames.
    const stillFrame = percentile(await page.evaluate(scroll, FRAMES), 95);
    return [
      { what: "First posts of the journal", value: median(opened), unit: "ms", limit: 1000 },
      { what: "First posts of a student", value: median(filtered), unit: "ms", limit: 300 },
      { what: "Frame of a still copy of the posts, 95th of 100", value: stillFrame, unit: "ms" },
      {
        what: "Frame while the journal scrolls, at most one later",
        value: percentile(frames, 95),
        unit: "ms",
        limit: Math.round(stillFrame) + 17,
      },
      { what: "Cards in the page", value: cards, unit: "", limit: 36 },
      {
        what: "Memory that 36,000 pixels of posts take",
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
  const rows = [...document.querySelectorAll<HTMLElement>("li button")];
  if (row) rows.find(({ innerText }) => innerText.startsWith(`${row}\n`))!.click();
  for (let isShown = false; !isShown && performance.now() - begin < 10_000;) {
    await new Promise(requestAnimationFrame);
    const post = document.querySelector("article");
    const pictures = [...(post?.querySelectorAll("img") ?? [])];
    isShown = Boolean(post) && post !== before && pictures.every(({ naturalWidth }) => naturalWidth);
  }
  return performance.now() - begin;
}

/** The posts on show as a page without scripts, many times below each other. */
function copyPosts(): string {
  const rules = [...document.styleSheets].flatMap((sheet) => [...sheet.cssRules]);
  const posts = [...document.querySelectorAll("article")].map(({ outerHTML }) => `<p>${outerHTML}`).join("");
  return `<base href="${location.origin}"><style>${rules.map(({ cssText }) => cssText).join("")}</style>
    <div style="width: 720px; margin: auto">${posts.repeat(15)}</div>`;
}

/** Answers how long each frame took. */
async function scroll(frames: number): Promise<number[]> {
  const times: number[] = [];
  let last = await new Promise(requestAnimationFrame);
  for (let frame = 0; frame < frames; frame++) {
    window.scrollBy(0, 12);
    const now = await new Promise(requestAnimationFrame);
    times.push(now - last);
    last = now;
  }
  return times;
}

async function measure(devTools: CDPSession): Promise<Partial<Record<string, number>>> {
  await devTools.send("HeapProfiler.collectGarbage");
  const { metrics } = await devTools.send("Performance.getMetrics");
  return Object.fromEntries(metrics.map(({ name, value }) => [name, value]));
}
