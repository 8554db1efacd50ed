import type { CDPSession, Page } from "playwright-core";
import { percentile, type Bench } from "./bench";

/** Open to everybody, so that nothing but the console itself is measured. */
const ADDRESSES = ["#/verify_email", "#/org/download_app", "#/thirdpartymobilesignin"];
const VISITS = 100;

/** Moving from screen to screen: how soon the next one shows, and what the visits leave behind. */
export default {
  name: "Moves within the console",
  async run(kivora) {
    const { page, devTools } = await kivora.openSlowly(`/${ADDRESSES[0]}`);
    await page.waitForFunction(() => document.getElementById("root")!.innerText.trim().length > 0);
    // All other scripts come while nobody waits: they are no leak.
    await page.waitForFunction(() =>
      performance.getEntriesByType("resource").some(({ name }) => name.includes("/later_screens")),
    );
    await page.waitForTimeout(5000);
    await devTools.send("Performance.enable");
    for (let visit = 1; visit <= 30; visit++) await move(page, visit);

    const before = await measure(devTools);
    const times: number[] = [];
    for (let visit = 1; visit <= VISITS; visit++) times.push(await move(page, visit));
    const after = await measure(devTools);
    return [
      {
        what: "Next screen on a four times slower processor, 95th of 100",
        value: percentile(times, 95),
        unit: "ms",
        limit: 100,
      },
      {
        what: `Memory left by ${VISITS} visits`,
        value: (after.JSHeapUsedSize! - before.JSHeapUsedSize!) / 1024,
        unit: "KB",
        limit: 300,
      },
      {
        what: `Listeners left by ${VISITS} visits`,
        value: after.JSEventListeners! - before.JSEventListeners!,
        unit: "",
        limit: 5,
      },
      { what: `Elements left by ${VISITS} visits`, value: after.Nodes! - before.Nodes!, unit: "", limit: 20 },
    ];
  },
} satisfies Bench;

/** Answers how long it took until the page had drawn something new. */
function move(page: Page, visit: number): Promise<number> {
  return page.evaluate(
    (address) => {
      const start = performance.now();
      return new Promise<number>((done) => {
        new MutationObserver((_changes, observer) => {
          observer.disconnect();
          requestAnimationFrame(() => setTimeout(() => done(performance.now() - start)));
        }).observe(document.getElementById("root")!, { childList: true, subtree: true });
        location.hash = address;
      });
    },
    ADDRESSES[visit % ADDRESSES.length]!,
  );
}

async function measure(devTools: CDPSession): Promise<Partial<Record<string, number>>> {
  await devTools.send("HeapProfiler.collectGarbage");
  const { metrics } = await devTools.send("Performance.getMetrics");
  return Object.fromEntries(metrics.map(({ name, value }) => [name, value]));
}
