import { demoItemId } from "../service/journal/demo";
import { startSession } from "../service/sessions";
import { DEMO } from "../service/school/demo";
import type { Service } from "../service/service";
import type { JournalFeedPage } from "../src/core/records/item";
import { median, type Bench } from "./bench";

const POSTS = 5000;
const STUDENTS = 30;
const WAITING = 200;
const RUNS = 30;

/** What a full class asks of the service: the journal's first page, its filters, and approving all at once. */
export default {
  name: "Journal of 5,000 posts",
  async run({ service, url }) {
    fillClass(service);
    const token = startSession(service, { personId: DEMO.teacher, method: "password" });
    const familyToken = startSession(service, { personId: DEMO.family, method: "password" });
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
    const key = encodeURIComponent(items.last_key!);
    const rows: [what: string, path: string, limit: number, as?: string][] = [
      ["first page", `${feed}&limit=3`, 5],
      ["next page", `${feed}&limit=10&start_key=${key}`, 10],
      ["one student", `${feed}&limit=3&student_id=person.felix`, 10],
      ["one folder", `${feed}&limit=3&folder_id=tag.1`, 10],
      ["counts beside the journal", `/api/class/feed/students_filter?class_id=${DEMO.room12}`, 50],
      ["calendar", `/api/class/calendar/count?class_id=${DEMO.room12}`, 20],
      ["approval queue", `/api/class/approval_queue_v2?class_id=${DEMO.room12}`, 20],
      ["a family's feed", "/api/person/parent/feed?limit=8", 10, familyToken],
    ];
    const measured = [];
    for (const [what, path, limit, as] of rows) {
      measured.push({ what, value: await time(path, as), unit: "ms", limit });
    }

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

function fillClass({ db, now }: Service): void {
  const students = ["person.felix"];
  db.transaction(() => {
    for (let index = 1; index < STUDENTS; index++) {
      const person_id = `person.bench-${index}`;
      students.push(person_id);
      db.put("person", { person_id, display_name: `Student ${index}`, create_date: now() });
      db.put("class_member", { class_id: DEMO.room12, person_id, role: "student", join_date: now() });
    }
    const model = { id: demoItemId(1) };
    const [item] = db.all<Record<string, string>>("SELECT * FROM item WHERE item_id = @id", model);
    const [page] = db.all<Record<string, string>>("SELECT * FROM item_page WHERE item_id = @id", model);
    for (let index = 0; index < POSTS; index++) {
      const item_id = `item.bench-${index}`;
      const approval_status = index < WAITING ? 0 : 1;
      db.put("item", { ...item, item_id, approval_status, create_date: now() - index * 7200 });
      db.put("item_page", { ...page, item_id });
      db.put("item_person", { item_id, person_id: students[index % STUDENTS] });
      if (index % 3 === 0) db.put("item_tag", { item_id, tag_id: "tag.1" });
      db.put("item_like", { item_id, person_id: DEMO.teacher, like_date: now() });
    }
  });
}
