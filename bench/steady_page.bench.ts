import type { BrowserContextOptions } from "playwright-core";
import { deviceOf } from "../e2e/sign_in";
import { DEMO } from "../service/school/demo";
import type { Bench, BenchedKivora, Row } from "./bench";

const DEVICES = [{ viewport: { width: 1280, height: 800 } }, { viewport: { width: 375, height: 667 } }];
/** From here on people notice that something jumps. */
const LIMIT = 0.05;

/** With which one begins, or to which a mail or a bookmark leads. */
const SCREENS: [what: string, who: string | null, path: string][] = [
  ["Choice of a role", null, "/login"],
  ["Sign-in of students", null, "/student/login"],
  ["Journal of a class", "teacher", `/class/${DEMO.room12}`],
  ["Activities of a class", "teacher", `/activities/class/${DEMO.room12}`],
  ["Notifications of a class", "teacher", `/class_notifications/${DEMO.room12}`],
  ["Progress of a class", "teacher", `/class/${DEMO.room12}/progress-dashboard/activities`],
  ["Blog of a class", "teacher", `/blog/${DEMO.room12}`],
  ["Activity library", "teacher", "/activities/library"],
  ["A new activity", "teacher", "/activities/library/create/class"],
  ["Inviting families", "teacher", `/invite_families/${DEMO.room12}`],
  ["A new post", "teacher", `/item/new/class/${DEMO.room12}`],
  ["A teacher without a class", "newteacher", "/"],
  ["Activities of a student", "student", "/"],
  ["Journal of a student", "student", `/student/feed/${DEMO.readingClub}`],
  ["Home of a family", "family", "/family/feed"],
  ["Journals of a family", "family", "/family/journals"],
  ["A school", "schooladmin", "/"],
  ["A district", "districtadmin", "/"],
];

/** How far a screen jumps while it loads on a slow device: the page's own measure, on a phone or a desktop. */
export default {
  name: "A page that stands still",
  async run(kivora) {
    const rows: Row[] = [];
    for (const [what, who, path] of SCREENS) {
      const shifts: number[] = [];
      for (const device of DEVICES) {
        const account = who ? deviceOf(kivora, who) : {};
        shifts.push(await findShift(kivora, path, { ...device, ...account }));
      }
      rows.push({ what, value: Math.max(...shifts), unit: "", limit: LIMIT });
    }
    return rows;
  },
} satisfies Bench;

async function findShift(
  { browser, url }: BenchedKivora,
  path: string,
  options: BrowserContextOptions,
): Promise<number> {
  const context = await browser.newContext({ baseURL: url, ...options });
  const page = await context.newPage();
  const devTools = await context.newCDPSession(page);
  await devTools.send("Emulation.setCPUThrottlingRate", { rate: 4 });
  await page.addInitScript(watchShifts);
  await page.goto(`/#${path}`);
  await page.waitForLoadState("networkidle");
  await page.waitForTimeout(2000);
  const shift = await page.evaluate(() => window.shift);
  await context.close();
  return shift;
}

declare global {
  interface Window {
    shift: number;
  }
}

/** Runs in the page, before its own scripts. */
function watchShifts(): void {
  window.shift = 0;
  new PerformanceObserver((list) => {
    for (const entry of list.getEntries())
      window.shift += (entry as PerformanceEntry & { value: number }).value;
  }).observe({ type: "layout-shift", buffered: true });
}
