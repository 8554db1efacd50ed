import type { BrowserContextOptions, Frame } from "playwright-core";
import { launchBrowser, type Browsers } from "../e2e/chromium";
import { deviceOf } from "../e2e/sign_in";
import { DEMO_BLOGS } from "../service/blog/demo";
import { DEMO } from "../service/people/demo";
import type { Bench, BenchedKivora, Row } from "./bench";

const DEVICES = [
  { viewport: { width: 1280, height: 800 } },
  // The narrowest that many people have. Its scrollbars take no room.
  { viewport: { width: 360, height: 640 }, isMobile: true },
];
/** From here on people notice that something jumps. */
const LIMIT = 0.05;
/** Whatever comes by itself then also shows by itself what it moves. */
const LATENCY_MS = 200;
/** Most of the time they wait. */
const SCREENS_AT_ONCE = 6;
/** By then also the pictures of what has changed last have come. */
const QUIET_MS = 1000;

/** With which people begin, or to which a mail or a bookmark leads, and some words that stand there in the end. */
const SCREENS: [what: string, who: string | null, address: string, words: string][] = [
  ["Choice of a role", null, "/#/login", "Student"],
  ["Sign-in of students", null, "/#/student/login", "Sign in"],
  ["Blog for everybody", null, `/blog/${DEMO_BLOGS.open}/`, "First we put the bean"],
  ["Journal of a class", "teacher", `/#/class/${DEMO.room12}`, "Our first rule"],
  ["Activities of a class", "teacher", `/#/activities/class/${DEMO.room12}`, "Add Response"],
  ["Notifications of a class", "teacher", `/#/class_notifications/${DEMO.room12}`, "ago"],
  ["Progress of a class", "teacher", `/#/class/${DEMO.room12}/progress-dashboard/activities`, "Number Line"],
  ["Blog of a class", "teacher", `/#/blog/${DEMO.room12}`, "Garden Blog"],
  ["Activity library", "teacher", "/#/activities/library", "Resource Library"],
  ["A new activity", "teacher", "/#/activities/library/create/class", "Teacher Notes"],
  ["Inviting families", "teacher", `/#/invite_families/${DEMO.room12}`, "Add Another Family Member"],
  ["A new post", "teacher", `/#/item/new/class/${DEMO.room12}`, "Drawing"],
  ["Messages of a class", "teacher", `/#/inbox/class/${DEMO.room12}`, "Playground"],
  ["A teacher without a class", "newteacher", "/", "Create your first class!"],
  ["Activities of a student", "student", "/", "There are no activities"],
  ["Journal of a student", "student", `/#/student/feed/${DEMO.readingClub}`, "Mateo"],
  ["Home of a family", "family", "/", "Felix"],
  ["Journals of a family", "family", "/#/family/journals", "Felix"],
  ["Notifications of a family", "family", "/#/parent/notifications", "ago"],
  ["Messages of a family", "family", "/#/inbox/family", "Room 12"],
  ["A school", "schooladmin", "/", "Willowbrook Primary"],
  ["A district", "districtadmin", "/", "District Summary"],
  ["Pages of the staff", "staff", "/#/admin/dashboard", "Room 12"],
  ["Pages of the support", "support", "/#/admin/home", "Support"],
];

/** How far a screen jumps while it comes over a slow connection: the page's own measure, on a phone or a desktop. */
export default {
  name: "A page that stands still",
  async run(kivora) {
    const browser = await launchBrowser();
    const rows: Row[] = [];
    const devices = new Map<string | null, Promise<BrowserContextOptions>>();
    const screens = SCREENS.entries();
    const measureNext = async (): Promise<void> => {
      for (const [index, [what, who, address, words]] of screens) {
        if (!devices.has(who)) devices.set(who, findDevice(browser, kivora, who));
        const options = { baseURL: kivora.url, ...(await devices.get(who)) };
        const shifts: number[] = [];
        for (const device of DEVICES) {
          shifts.push(await findShift(browser, { ...options, ...device }, address, words));
        }
        rows[index] = { what, value: Math.max(...shifts), unit: "", limit: LIMIT };
      }
    };
    try {
      await Promise.all(Array.from({ length: SCREENS_AT_ONCE }, measureNext));
    } finally {
      await browser.close();
    }
    return rows;
  },
} satisfies Bench;

/** As people have it: it knows their account from an earlier visit, and asks for all that the screen needs at once. */
async function findDevice(
  browser: Browsers,
  kivora: BenchedKivora,
  who: string | null,
): Promise<BrowserContextOptions> {
  if (!who) return {};
  const context = await browser.newContext({ baseURL: kivora.url, ...deviceOf(kivora, who) });
  const page = await context.newPage();
  await page.addInitScript(watchShifts);
  await page.goto("/");
  await page.getByTestId(":navSummaryTitle").waitFor();
  await waitUntilQuiet(page.mainFrame());
  const storageState = await context.storageState();
  await context.close();
  return { storageState };
}

async function findShift(
  browser: Browsers,
  options: BrowserContextOptions,
  address: string,
  words: string,
): Promise<number> {
  const context = await browser.newContext(options);
  const page = await context.newPage();
  const devTools = await context.newCDPSession(page);
  await devTools.send("Network.enable");
  await devTools.send("Network.emulateNetworkConditions", {
    offline: false,
    latency: LATENCY_MS,
    downloadThroughput: -1,
    uploadThroughput: -1,
  });
  await page.addInitScript(watchShifts);
  await page.goto(address);
  await page.getByText(words).filter({ visible: true }).first().waitFor();
  let shift = 0;
  // The library is a page within the page.
  for (const frame of page.frames()) {
    await waitUntilQuiet(frame);
    shift += await frame.evaluate(() => window.shift);
  }
  await context.close();
  return shift;
}

async function waitUntilQuiet(frame: Frame): Promise<void> {
  await frame.waitForFunction((quiet) => performance.now() - window.lastChange > quiet, QUIET_MS);
}

declare global {
  interface Window {
    shift: number;
    lastChange: number;
  }
}

/** Runs in the page, before its own scripts. */
function watchShifts(): void {
  window.shift = 0;
  new PerformanceObserver((list) => {
    for (const entry of list.getEntries())
      window.shift += (entry as PerformanceEntry & { value: number }).value;
  }).observe({ type: "layout-shift", buffered: true });
  window.lastChange = 0;
  new MutationObserver((changes) => {
    // A quiet page goes on fetching the scripts of others.
    if (changes.some(({ target }) => target !== document.head)) window.lastChange = performance.now();
  }).observe(document, { childList: true, subtree: true });
}
