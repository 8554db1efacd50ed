import { median, type Bench } from "./bench";
import { SCHOOLS_LINE, timeToFirstContent } from "./unwatched_page";
import { waitForSight } from "./first_sight";

const RUNS = 5;
const SIGN_IN = '[data-testid=":login-teacher-role"]';

/** What a visitor waits for: the scripts of the signed-out page, and its first words on a slow device. */
export default {
  name: "First load",
  async run(kivora) {
    const { size } = await waitForSight({ url: kivora.url, slowdown: 1 }, SIGN_IN);
    const timeOn = async (latency: number) => {
      const times: number[] = [];
      for (let run = 0; run < RUNS; run++) {
        times.push(await timeToFirstContent({ url: kivora.url, slowdown: 4, latency }));
      }
      return median(times);
    };
    return [
      {
        what: "Script and styles until one can sign in, as they travel",
        value: size,
        unit: "KB",
        limit: 200,
      },
      {
        what: "First screen on a four times slower processor",
        value: await timeOn(0),
        unit: "ms",
        limit: 1000,
      },
      {
        what: "  on a school's line, which takes 100 ms for each request",
        value: await timeOn(SCHOOLS_LINE),
        unit: "ms",
        limit: 1300,
      },
    ];
  },
} satisfies Bench;
