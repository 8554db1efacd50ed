/*
 * Opens the editor five times on an existing drawing and reports the median time until it is
 * ready, along with the median size of what was loaded. `waitForSight` does each opening and
 * answers a time and a size; this bench supplies the address, the cookies of a signed-in teacher
 * and the selector that marks readiness.
 */
import { DEMO } from "../service/people/demo";
import { startSession } from "../service/sessions";
import { COOKIES } from "../src/core/storage/cookies";
import { median, type Bench } from "./bench";
import { waitForSight } from "./first_sight";

const RUNS = 5;

/** Only when the page is there can it be finished. */
const READY = '[data-testid=":green-check"]:not([aria-disabled])';

/** A drawing that somebody goes on with, from its address. They are signed in, and the browser has kept no scripts. */
export default {
  name: "Editor from its address",
  async run({ service, url }) {
    // Any collection will do, but there has to be one: with an empty result this destructuring
    // throws.
    const [{ item_id }] = service.db.all<{ item_id: string }>(
      "SELECT item_id FROM item WHERE primary_item_type = 'collection' LIMIT 1",
      {},
    ) as [{ item_id: string }];
    const token = startSession(service, { personId: DEMO.teacher, method: "password" });
    const openings: Awaited<ReturnType<typeof waitForSight>>[] = [];
    for (let run = 0; run < RUNS; run++) {
      // One opening after the other, so that they don't compete for the processor. Both cookies
      // hold JSON in percent-encoding.
      openings.push(
        await waitForSight(
          {
            url: `${url}/#/item/${item_id}/edit/class/${DEMO.room12}/user/${DEMO.teacher}`,
            slowdown: 4,
            firstUrl: url,
            cookies: {
              [COOKIES.AUTH_TOKEN]: encodeURIComponent(JSON.stringify(token)),
              [COOKIES.CURRENT_ROLE]: encodeURIComponent(JSON.stringify("teacher")),
            },
          },
          READY,
        ),
      );
    }
    // The two medians are taken separately and may come from different openings.
    return [
      {
        what: "Until one can draw, on a four times slower processor",
        value: median(openings.map(({ time }) => time)),
        unit: "ms",
        limit: 1500,
      },
      {
        what: "Scripts and styles until then, as they travel",
        value: median(openings.map(({ size }) => size)),
        unit: "KB",
        limit: 450,
      },
    ];
  },
} satisfies Bench;
