import type { CDPSession, Page } from "playwright-core";
import { DEMO, DEMO_PASSWORD } from "../service/school/demo";
import { percentile, type Bench, type Row } from "./bench";

const SCREENS = [
  `/class/${DEMO.room12}`,
  `/class_notifications/${DEMO.room12}`,
  `/class/${DEMO.readingClub}`,
  "/org/download_app",
];
const VISITS = 100;
const SIGN_INS = 10;
const SLOWDOWN = 4;

/** People who follow one another on a device, and one of them on the way from screen to screen. */
export default {
  name: "Moves within the console",
  async run({ openSlowly }) {
    // A page that is slowed down also counts what other programs take of the machine. The processor's own time doesn't.
    const { page, devTools } = await openSlowly("/", 1);
    await devTools.send("Performance.enable", { timeDomain: "threadTicks" });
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
    const times: number[] = [];
    const visits = async (count: number) => {
      for (let visit = 0; visit < count; visit++) times.push(await open(page, devTools, visit));
    };
    await visits(40);
    times.length = 0;
    const leftByVisits = await findWhatStays(page, devTools, () => visits(VISITS));
    return [
      {
        what: "Next screen on a four times slower processor, 95th of 100",
        value: percentile(times, 95),
        unit: "ms",
        limit: 100,
      },
      ...rowsOf(`${VISITS} visits`, leftByVisits),
      ...rowsOf(`${SIGN_INS} sign-ins`, leftBySignIns),
    ];
  },
} satisfies Bench;

async function signIn(page: Page, who: "teacher" | "family"): Promise<void> {
  const role = who === "family" ? "parent" : who;
  await page.evaluate((address) => (location.hash = address), `/login?role=${role}`);
  await page.getByLabel("Email").fill(`${who}@kivora.test`);
  await page.getByLabel("Password", { exact: true }).fill(DEMO_PASSWORD);
  await page.keyboard.press("Enter");
  await page.getByTestId(":navSummaryTitle").waitFor();
  await page.waitForLoadState("networkidle");
}

/** Answers how long a slow processor works until the page has drawn something new. */
async function open(page: Page, devTools: CDPSession, visit: number): Promise<number> {
  const before = await measure(devTools);
  await page.evaluate(
    (address) =>
      new Promise<void>((done) => {
        new MutationObserver((_changes, observer) => {
          observer.disconnect();
          requestAnimationFrame(() => setTimeout(done));
        }).observe(document.getElementById("root")!, { childList: true, subtree: true });
        location.hash = address;
      }),
    SCREENS[visit % SCREENS.length]!,
  );
  const after = await measure(devTools);
  await page.waitForTimeout(200);
  return (after.TaskDuration! - before.TaskDuration!) * 1000 * SLOWDOWN;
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
    { what: `Memory left by ${work}`, value: JSHeapUsedSize! / 1024, unit: "KB", limit: 300 },
    { what: `Listeners left by ${work}`, value: JSEventListeners!, unit: "", limit: 5 },
    { what: `Elements left by ${work}`, value: Nodes!, unit: "", limit: 20 },
  ];
}
