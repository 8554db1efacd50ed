/*
 * Signs in as the demo teacher and then, five times over, opens a class's activities and the
 * answers to one of them. The class is filled in the service before the browser opens. Each of the
 * two steps hands show to the browser, inside timeFrames, and the figures of all runs go into one
 * list per step, whose medians become the rows.
 */
import { DEMO, DEMO_PASSWORD } from "../service/people/demo";
import { median, type Bench } from "./bench";
import { ACTIVITIES, fillActivities } from "./busy_activities";
import { timeFrames } from "./processor_time";

const RUNS = 5;

/** A teacher on a cheap tablet looks at what a class has to do, and at what thirty students have answered. */
export default {
  name: "Activities in the browser",
  async run({ service, openSlowly }) {
    fillActivities(service);
    const { page, devTools } = await openSlowly("/#/login?role=teacher", 1);
    await page.getByLabel("Email").fill("teacher@kivora.test");
    await page.getByLabel("Password", { exact: true }).fill(DEMO_PASSWORD);
    await page.keyboard.press("Enter");
    await page.getByTestId(":navSummaryTitle").waitFor();
    await page.waitForTimeout(5000);

    const answers: number[] = [];
    const feeds: number[] = [];
    for (let run = 0; run < RUNS; run++) {
      // Another screen in between: the same hash set twice changes nothing, and prompts still
      // standing there would end the wait at once.
      await page.evaluate((address) => (location.hash = address), `#/class/${DEMO.readingClub}`);
      await page.waitForTimeout(1000);
      feeds.push(
        ...(await timeFrames(devTools, () =>
          page.evaluate(show, { address: `#/activities/class/${DEMO.room12}`, wanted: "[id^=prompt-]" }),
        )),
      );
      answers.push(
        ...(await timeFrames(devTools, () =>
          page.evaluate(show, { press: "article h3 button", wanted: "dialog li:nth-child(30)" }),
        )),
      );
      await page.keyboard.press("Escape");
      await page.waitForTimeout(500);
    }
    return [
      { what: `First of ${ACTIVITIES} activities of a class`, value: median(feeds), unit: "ms", limit: 1000 },
      { what: "Answers of 30 students", value: median(answers), unit: "ms", limit: 1000 },
    ];
  },
} satisfies Bench;

/** Runs in the browser, until what is wanted stands there. */
async function show({ address, press, wanted }: { address?: string; press?: string; wanted: string }) {
  // Playwright sends this function to the page as text, so it can use its argument and the
  // browser's globals, but no constant of the module.
  performance.mark("starts");
  if (address) location.hash = address;
  if (press) document.querySelector<HTMLElement>(press)!.click();
  // Looks once per frame, which leaves the page free to work in between.
  while (!document.querySelector(wanted)) await new Promise(requestAnimationFrame);
  performance.mark("draws");
  // The frame itself is measured, too.
  await new Promise((done) => setTimeout(done, 500));
}
