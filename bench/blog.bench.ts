import { DEMO_BLOGS } from "../service/blog/demo";
import { median, type Bench } from "./bench";
import { timeToFirstContent } from "./unwatched_page";
import { waitForSight } from "./first_sight";

const RUNS = 5;
const PATH = `/blog/${DEMO_BLOGS.open}/`;
/** Kilobytes. On a phone's slow line, with 1.6 megabits a second, these take 0.8 of a second: ten less are noticed by nobody. */
const MOST = 160;

/** What somebody waits for who follows the link to a class blog, and has never seen Kivora. */
export default {
  name: "Class blog",
  async run(kivora) {
    const { size } = await waitForSight({ url: kivora.url + PATH, slowdown: 1 }, "article");
    const times: number[] = [];
    for (let run = 0; run < RUNS; run++)
      times.push(await timeToFirstContent({ url: kivora.url + PATH, slowdown: 4 }));
    return [
      {
        what: "Script and styles until the first post, as they travel",
        value: size,
        unit: "KB",
        limit: MOST,
      },
      { what: "First post on a four times slower processor", value: median(times), unit: "ms", limit: 1000 },
    ];
  },
} satisfies Bench;
