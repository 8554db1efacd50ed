/*
 * Times requests against a running service whose class has been filled first, with the token that
 * `fillClass` returns or with a family's. Each path in the table is asked 30 times unmeasured and
 * 30 times measured, and the median becomes a row with its limit in milliseconds. Two single
 * measurements follow: many simultaneous downloads of one picture, and the approval of the queue.
 * The approval comes last, since it changes the posts that the reads before it ask for.
 */
import { mkdir } from "node:fs/promises";
import { dirname } from "node:path";
import sharp from "sharp";
import { fileUrl, pathOf } from "../service/files/stored_files";
import type { Service } from "../service/service";
import { startSession } from "../service/sessions";
import { DEMO } from "../service/people/demo";
import type { JournalFeedPage } from "../src/core/records/item";
import { median, type Bench } from "./bench";
import { fillClass, WAITING } from "./full_class";

const RUNS = 30;

/** What a full class asks of the service: the journal's first page, its filters, and approving all at once. */
export default {
  name: "Journal of 5,000 posts",
  async run({ service, url }) {
    const token = fillClass(service);
    const familyToken = startSession(service, { personId: DEMO.family, method: "password" });
    // The headers stand after `init` and replace any that it holds, so a caller can pass a method
    // and a body but no headers of its own. Reading the JSON belongs to the call, and therefore to
    // every time taken around it.
    const ask = async <Response>(path: string, as = token, init?: RequestInit) => {
      const reply = await fetch(url + path, { ...init, headers: { authorization: `Bearer ${as}` } });
      return ((await reply.json()) as { response: Response }).response;
    };
    const time = async (path: string, as = token) => {
      // A service that has run for a while has its statements ready.
      for (let run = 0; run < RUNS; run++) await ask(path, as);
      const times: number[] = [];
      for (let run = 0; run < RUNS; run++) {
        const start = performance.now();
        await ask(path, as);
        times.push(performance.now() - start);
      }
      return median(times);
    };
    const feed = `/api/class/feed_v2?class_id=${DEMO.room12}`;
    const { items } = await ask<JournalFeedPage>(`${feed}&limit=100`);
    // The key that ends a page of 100 posts is where the "next page" row starts, so that request
    // begins further down the journal. It goes into a query string and has to be encoded.
    const key = encodeURIComponent(items.last_key!);
    // `limit` is the time allowed in milliseconds, not the number of posts: the first page asks
    // for 3 posts and may take 5 ms. A row without `as` passes undefined, and the default token
    // steps in.
    const rows: [what: string, path: string, limit: number, as?: string][] = [
      ["first page", `${feed}&limit=3`, 5],
      ["next page", `${feed}&limit=10&start_key=${key}`, 10],
      ["one student", `${feed}&limit=3&student_id=person.felix`, 10],
      ["one folder", `${feed}&limit=3&folder_id=tag.1`, 10],
      ["counts beside the journal", `/api/class/feed/students_filter?class_id=${DEMO.room12}`, 50],
      ["calendar", `/api/class/calendar/count?class_id=${DEMO.room12}`, 20],
      ["approval queue", `/api/class/approval_queue_v2?class_id=${DEMO.room12}`, 20],
      ["folders", `/api/class/tags_v2?class_id=${DEMO.room12}`, 20],
      ["a family's feed", "/api/person/parent/feed?limit=8", 10, familyToken],
      ["a family's calendar", `/api/class/calendar/count?class_id=${DEMO.room12}`, 30, familyToken],
    ];
    const measured = [];
    for (const [what, path, limit, as] of rows) {
      measured.push({ what, value: await time(path, as), unit: "ms", limit });
    }

    measured.push({
      what: "30 tablets show one picture",
      value: await timeTablets(service),
      unit: "ms",
      limit: 500,
    });

    // The queue is fetched before the clock starts, and its approval info goes back as it came, so
    // only the approval itself is timed.
    const queue = await ask<JournalFeedPage>(`/api/class/approval_queue_v2?class_id=${DEMO.room12}`);
    const info = JSON.stringify({ item_approval_info: queue.unapproved_item_info });
    const start = performance.now();
    await ask("/api/class/bulk_approve_items_v3", token, {
      method: "POST",
      body: new URLSearchParams({ class_id: DEMO.room12, item_approval_info: info }),
    });
    measured.push({
      what: `approve ${WAITING} posts`,
      value: performance.now() - start,
      unit: "ms",
      limit: 3000,
    });
    return measured;
  },
} satisfies Bench;

/** A whole class opens the same post at once. */
async function timeTablets(service: Service): Promise<number> {
  const name = `${"0".repeat(32)}.jpg`;
  // The folder has to exist before sharp writes into it.
  await mkdir(dirname(pathOf(service, name)), { recursive: true });
  await sharp({ create: { width: 4000, height: 3000, channels: 3, background: "#2c7a4b" } })
    .jpeg()
    .toFile(pathOf(service, name));
  const start = performance.now();
  // The clock stops when the last of the 30 bodies has been read, not when the first answer
  // arrives. Nothing is asked beforehand, so the first request for this width is part of the time.
  await Promise.all(
    Array.from({ length: 30 }, async () => (await fetch(`${fileUrl(service, name)}?w=1024`)).arrayBuffer()),
  );
  return performance.now() - start;
}
