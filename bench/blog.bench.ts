import { DEMO_BLOGS } from "../service/blog/demo";
import { median, type Bench } from "./bench";
import { timeToFirstContent } from "./unwatched_page";
import { sizeOfVisit } from "./visit_size";

const RUNS = 5;
const PATH = `/blog/${DEMO_BLOGS.open}/`;

/** What somebody waits for who follows the link to a class blog, and has never seen Kivora. */
export default {
  name: "Class blog",
  async run(kivora) {
    const size = await sizeOfVisit(kivora, PATH, /\.(js|css)$/);
    const times: number[] = [];
    for (let run = 0; run < RUNS; run++) times.push(await timeToFirstContent(kivora.url + PATH, 4));
    return [
      { what: "Script and styles of a first visit, compressed", value: size, unit: "KB", limit: 190 },
      { what: "First post on a four times slower processor", value: median(times), unit: "ms", limit: 1000 },
    ];
  },
} satisfies Bench;
