import type { CDPSession, Page } from "playwright-core";
import { DEMO, DEMO_PASSWORD } from "../service/people/demo";
import { percentile, type Bench, type Row } from "./bench";
import { timeFrames } from "./processor_time";

/** Whoever signs in starts at the last one. */
const SCREENS = [
  `/class_notifications/${DEMO.room12}`,
  `/class/${DEMO.readingClub}`,
  "/org/download_app",
  `/class/${DEMO.room12}`,
];
const VISITS = 100;
const SIGN_INS = 10;
/** Longer than the page itself waits for a quiet moment. */
const QUIET_MS = 5000;
/** In kilobytes. The browser's machine code and its records of requests grow by half of it; kept screens take far more. */
const MEMORY = 600;

/** People who follow one another on a device, and one of them on the way from screen to screen. */
export default {
  name: "Moves within the console",
  async run({ openSlowly }) {
    const { page, devTools } = await openSlowly("/", 1);
    await devTools.send("Performance.enable");
    await waitForScripts(page);
    const signIns = async (count: number) => {
      for (let number = 0; number < count; number++) {
        await signIn(page, number % 2 ? "family" : "teacher");
        await page.evaluate(() => (location.hash = "/logout"));
        await page.getByTestId(":login-teacher-role").waitFor();
      }
    };
    await signIns(2 * SIGN_INS);
    const leftBySignIns = await findWhatStays(page, devTools, () => signIns(SIGN_INS));

    await signIn(page, "teacher");
    const visits = async (count: number) => {
      for (let visit = 0; visit < count; visit++) await open(page, SCREENS[visit % SCREENS.length]!);
    };
    await visits(40);
    let times: number[] = [];
    const leftByVisits = await findWhatStays(page, devTools, async () => {
      times = await timeFrames(devTools, () => visits(VISITS));
    });
    return [
      {
        what: "Frame of the next screen on a four times slower processor, 95th of 100",
        value: percentile(times, 95),
        unit: "ms",
        limit: 100,
      },
      ...rowsOf(`${VISITS} visits`, leftByVisits),
      ...rowsOf(`${SIGN_INS} sign-ins`, leftBySignIns),
    ];
  },
} satisfies Bench;

/** What a quiet page fetches ahead would come in the middle, and count as memory that stays. */
async function waitForScripts(page: Page): Promise<void> {
  const comes = () => page.waitForRequest(/\.js$/, { timeout: QUIET_MS }).catch(() => undefined);
  while (await comes());
}

async function signIn(page: Page, who: "teacher" | "family"): Promise<void> {
  const role = who === "family" ? "parent" : who;
  await page.evaluate((address) => (location.hash = address), `/login?role=${role}`);
  await page.getByLabel("Email").fill(`${who}@kivora.test`);
  await page.getByLabel("Password", { exact: true }).fill(DEMO_PASSWORD);
  await page.keyboard.press("Enter");
  await page.getByTestId(":navSummaryTitle").waitFor();
  await page.waitForLoadState("networkidle");
}

/** Comes back when the next screen itself has been drawn, not just the frame around the last one. */
async function open(page: Page, address: string): Promise<void> {
  await page.evaluate(
    (next) =>
      new Promise<void>((done, fail) => {
        const patience = setTimeout(() => fail(new Error(`${next} never came.`)), 30_000);
        // Each screen has one of its own.
        const last = document.querySelector("main")!;
        new MutationObserver((_changes, observer) => {
          if (last.isConnected) return;
          observer.disconnect();
          // It would hold the last screen.
          clearTimeout(patience);
          requestAnimationFrame(() => {
            performance.mark("draws");
            performance.clearMarks();
            setTimeout(done);
          });
        }).observe(last.parentElement!, { childList: true });
        performance.mark("starts");
        location.hash = next;
      }),
    address,
  );
  await page.waitForTimeout(200);
}

type Metrics = Partial<Record<string, number>>;

async function findWhatStays(page: Page, devTools: CDPSession, work: () => Promise<void>): Promise<Metrics> {
  const settle = async () => {
    await page.waitForLoadState("networkidle");
    // What the first collection lets go of may hold something else.
    for (let collection = 0; collection < 2; collection++) {
      await page.waitForTimeout(2000);
      await devTools.send("HeapProfiler.collectGarbage");
    }
    return measure(devTools);
  };
  const before = await settle();
  await work();
  const after = await settle();
  return Object.fromEntries(Object.entries(after).map(([name, value]) => [name, value! - before[name]!]));
}

async function measure(devTools: CDPSession): Promise<Metrics> {
  const { metrics } = await devTools.send("Performance.getMetrics");
  return Object.fromEntries(metrics.map(({ name, value }) => [name, value]));
}

function rowsOf(work: string, { JSHeapUsedSize, JSEventListeners, Nodes }: Metrics): Row[] {
  return [
    { what: `Memory left by ${work}`, value: JSHeapUsedSize! / 1024, unit: "KB", limit: MEMORY },
    { what: `Listeners left by ${work}`, value: JSEventListeners!, unit: "", limit: 5 },
    { what: `Elements left by ${work}`, value: Nodes!, unit: "", limit: 20 },
  ];
}
