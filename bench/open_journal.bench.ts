/*
 * Measures how soon a teacher's journal shows its first picture, with and without a delay on the
 * line, and how much memory the scripts of the page take. The three measurements share one `visit`
 * and change only latency, slowdown or the added script. A promise that this script puts on
 * `window` carries the time out of the page.
 */
import { DEMO } from "../service/people/demo";
import { startSession } from "../service/sessions";
import { COOKIES } from "../src/core/storage/cookies";
import { median, type Bench } from "./bench";
import { askUnwatchedPage, memoryOfPage, SCHOOLS_LINE, type Visit } from "./unwatched_page";

const RUNS = 5;

/**
 * Load events don't bubble, so the listener on the document has to catch them on their way down,
 * hence the `true`. Only pictures inside an article count. The time runs from the start of the
 * navigation, and later pictures change nothing, as a promise is fulfilled once.
 */
const FIRST_PICTURE = `window.firstPicture = new Promise((done) =>
  document.addEventListener("load", ({ target }) => {
    if (target.localName === "img" && target.closest("article")) done(performance.now());
  }, true))`;

/** A teacher opens the journal of a class from its address. They are signed in, and the browser has kept no scripts. */
export default {
  name: "Journal from its address",
  async run({ service, url }) {
    const token = startSession(service, { personId: DEMO.teacher, method: "password" });
    const visit: Visit = {
      url: `${url}/#/class/${DEMO.room12}/display/feed`,
      slowdown: 4,
      firstUrl: url,
      cookies: {
        [COOKIES.AUTH_TOKEN]: encodeURIComponent(JSON.stringify(token)),
        [COOKIES.CURRENT_ROLE]: encodeURIComponent(JSON.stringify("teacher")),
      },
    };
    const timeOn = async (latency: number) => {
      const times: number[] = [];
      for (let run = 0; run < RUNS; run++) {
        // A copy for each run, so the shared `visit` stays without script and latency for the
        // memory measurement.
        const own = { ...visit, latency, script: FIRST_PICTURE };
        times.push(await askUnwatchedPage<number>(own, "firstPicture"));
      }
      return median(times);
    };
    // The awaits in this list run in order, so no measurement disturbs another.
    return [
      {
        what: "Until its first picture, on a four times slower processor",
        value: await timeOn(0),
        unit: "ms",
        limit: 1800,
      },
      {
        what: "  on a school's line, which takes 100 ms for each request",
        value: await timeOn(SCHOOLS_LINE),
        unit: "ms",
        limit: 1400,
      },
      {
        what: "Memory of its scripts, with all that was fetched ahead",
        value: await memoryOfPage({ ...visit, slowdown: 1 }),
        unit: "MB",
        limit: 11,
      },
    ];
  },
} satisfies Bench;
