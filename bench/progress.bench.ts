/*
 * Fills a class with activities and answers, then measures the progress grid in three ways. Plain
 * requests time the service alone, before a browser is opened. Then `timeFrames` turns the marks
 * that `showGrid` and `addElements` leave in the page into processor time, pairing each "starts"
 * with the "draws" of the same position, so both functions must set exactly one of each per call.
 * Last, the grid is filmed while it scrolls, and `measureGaps` counts the colour that `showGaps`
 * has put behind the cells.
 */
import sharp from "sharp";
import { insertActivity } from "../service/activities/activities";
import { DEMO, DEMO_PASSWORD } from "../service/people/demo";
import type { Service } from "../service/service";
import { startSession } from "../service/sessions";
import { median, type Bench } from "./bench";
import { timeFrames } from "./processor_time";
import { filmScroll } from "./watch_scroll";

const STUDENTS = 35;
const ACTIVITIES = 400;
const GRID = `#/class/${DEMO.readingClub}/progress-dashboard/activities`;
const ELSEWHERE = `#/class/${DEMO.readingClub}/display/feed`;
const RUNS = 5;
/** Pixels a second. */
const SPEED = 1500;

/** A teacher on a cheap tablet looks for who needs help among 14,000 answers. */
export default {
  name: `Progress of ${STUDENTS} students with ${ACTIVITIES} activities`,
  async run({ service, url, openSlowly }) {
    fillGrid(service);
    const now = Math.floor(service.now());
    const token = startSession(service, { personId: DEMO.teacher, method: "password" });
    const times: number[] = [];
    for (let run = 0; run < 20; run++) {
      const start = performance.now();
      // The range reaches 86,400 to either side of now, and `fillGrid` publishes everything within
      // the last 40, so no activity falls outside.
      const query = `class_id=${DEMO.readingClub}&start_date=${now - 86_400}&end_date=${now + 86_400}&limit=40`;
      const headers = { authorization: `Bearer ${token}` };
      const reply = await fetch(`${url}/api/prompt/progress_grid?${query}`, { headers });
      if (!(await reply.text()).includes("last_key")) throw new Error("The grid was refused.");
      times.push(performance.now() - start);
    }

    const { page, devTools } = await openSlowly("/#/login?role=teacher", 1);
    await page.getByLabel("Email").fill("teacher@kivora.test");
    await page.getByLabel("Password", { exact: true }).fill(DEMO_PASSWORD);
    await page.keyboard.press("Enter");
    await page.getByTestId(":navSummaryTitle").waitFor();
    await page.waitForTimeout(5000);
    const opened = await timeFrames(devTools, async () => {
      for (let run = 0; run < RUNS; run++) {
        // Leaving the grid first makes each run build it anew. Otherwise the cells of the run
        // before could end the wait in `showGrid` at once.
        await page.evaluate((address) => (location.hash = address), ELSEWHERE);
        await page.waitForTimeout(1000);
        await page.evaluate(showGrid, { address: GRID, wanted: "Task" });
      }
    });
    // All pages are there when the students have their numbers.
    await page
      .getByText(/\/400$/)
      .first()
      .waitFor();
    const filtered = await timeFrames(devTools, async () => {
      // An empty name stands for the grid without a filter, recognised by Task 399, which was
      // published last. The others are compared by inclusion: for "Task 7" a first column "Task
      // 79" will do as well.
      for (const name of ["Task 7", "Task 3", "", "Task 1", "", "Task 2"]) {
        const address = name ? `${GRID}/prompt_queries/${encodeURIComponent(name)}` : GRID;
        await page.evaluate(showGrid, { address, wanted: name || "Task 399" });
      }
    });
    const changed = await timeFrames(devTools, async () => {
      for (let run = 0; run < RUNS; run++) await page.evaluate(addElements);
    });
    // Up to here `timeFrames` has multiplied the processor's time by four. Scrolling is judged by
    // the frames that really appear, so now the page itself has to be slow.
    await devTools.send("Emulation.setCPUThrottlingRate", { rate: 4 });
    const { x, y } = await page.evaluate(showGaps);
    // The colours from `showGaps` must be in place before this. 7500 pixels at 1500 a second take
    // five seconds.
    const across = await filmScroll(devTools, { x, y, xDistance: -5 * SPEED, speed: SPEED });
    const down = await filmScroll(devTools, { x, y, yDistance: -700, speed: SPEED / 5 });
    const gaps = await Promise.all(across.pictures.map(measureGaps));
    return [
      { what: "a page of the grid from the service", value: median(times), unit: "ms", limit: 50 },
      { what: "first columns", value: median(opened), unit: "ms", limit: 1000 },
      { what: "columns after another filter", value: median(filtered), unit: "ms", limit: 300 },
      { what: "20 elements more, one by one", value: median(changed), unit: "ms", limit: 100 },
      { what: "of 60 frames a second, missed from side to side", value: across.missed, unit: "%", limit: 3 },
      { what: "of 60 frames a second, missed up and down", value: down.missed, unit: "%", limit: 3 },
      {
        what: "part of the picture without cells meanwhile",
        unit: "%",
        limit: 1,
        value: gaps.reduce((sum, gap) => sum + gap, 0) / gaps.length,
      },
    ];
  },
} satisfies Bench;

function fillGrid(service: Service): void {
  const { db } = service;
  const now = service.now();
  const place = { class_id: DEMO.readingClub };
  db.transaction(() => {
    const students = Array.from({ length: STUDENTS - 1 }, (_, index) => {
      const person_id = `person.grid-${index}`;
      db.put("person", { person_id, display_name: `Reader ${index + 1}`, create_date: now });
      db.put("class_member", { ...place, person_id, role: "student", join_date: now });
      return person_id;
    });
    for (let index = 0; index < ACTIVITIES; index++) {
      // The dates rise with the index, so no two activities share one: Task 0 lies 40 before now,
      // Task 399 only 0.1. The returned id ties the answers below to their activity.
      const prompt_id = insertActivity(service, {
        ...place,
        name: `Task ${index}`,
        author_id: DEMO.teacher,
        state: "published",
        publish_date: now - (ACTIVITIES - index) / 10,
      });
      for (const [row, person_id] of students.entries()) {
        // Leaves every fourth cell empty, shifted by one from activity to activity. Each of the 34
        // students added here answers 300 of the 400, which makes 10,200 items.
        if ((row + index) % 4 === 0) continue;
        const item_id = `item.grid-${index}-${row}`;
        // The approval status is 0 where the row or the index is divisible by three, else 1: row 2
        // of Task 6 gets 0, row 2 of Task 4 gets 1.
        db.put("item", {
          ...place,
          item_id,
          author_id: person_id,
          primary_item_type: "text",
          create_date: now,
          approval_status: (row * index) % 3 ? 1 : 0,
          in_response_to_prompt_id: prompt_id,
          share_token: "x",
        });
        db.put("item_person", { item_id, person_id });
        db.put("item_skill", { item_id, skill_id: "skill.WB.1", score: (row % 4) + 1, score_date: now });
      }
    }
  });
}

/** How much of the picture has the colour behind the cells, in percent. */
async function measureGaps(jpeg: Buffer): Promise<number> {
  const { data, info } = await sharp(jpeg).raw().toBuffer({ resolveWithObject: true });
  let empty = 0;
  for (let place = 0; place < data.length; place += info.channels) {
    // Pure magenta is 255, 0, 255. The margins leave room for what JPEG does to colours, while
    // white cells fail on their green.
    if (data[place]! > 200 && data[place + 1]! < 80 && data[place + 2]! > 200) empty++;
  }
  return (100 * empty) / (info.width * info.height);
}

/* What follows runs in the browser. */

/** Until the first column stands there with its cells. */
async function showGrid({ address, wanted }: { address: string; wanted: string }): Promise<void> {
  performance.mark("starts");
  location.hash = address;
  for (let isShown = false; !isShown;) {
    // What follows the wait still runs in the task of that frame. So "draws" falls into the very
    // task in which the browser then styles and paints, and there `timeFrames` looks for it.
    await new Promise(requestAnimationFrame);
    const head = document.querySelector<HTMLElement>("[data-testid=':open-prompt-response-modal-btn']");
    const cell = document.querySelector("[data-testid=':student-activity-response-btn']");
    isShown = Boolean(cell && head?.textContent?.includes(wanted));
  }
  performance.mark("draws");
  // The frame itself is measured, too.
  await new Promise((done) => setTimeout(done, 500));
}

/** The browser styles each before the next one comes. One rule too wide, anywhere, and it styles the whole page each time. */
async function addElements(): Promise<void> {
  await new Promise(requestAnimationFrame);
  performance.mark("starts");
  const place = document.querySelector("h2")!;
  // Asking for the rectangle forces styles and layout after each single element. Without that the
  // browser would handle all twenty together, and the figure would say little about the cost of
  // one change.
  for (let at = 0; at < 20; at++) place.appendChild(document.createElement("span")).getBoundingClientRect();
  performance.mark("draws");
  await new Promise((done) => setTimeout(done, 500));
}

/** Gives the grid a loud colour wherever no cell is, and answers where its middle lies. */
function showGaps(): { x: number; y: number } {
  const cell = document.querySelector("[data-testid=':student-activity-response-btn']")!.parentElement!;
  const grid = cell.closest<HTMLElement>("section > div")!;
  grid.style.background = "magenta";
  const style = document.createElement("style");
  // Matches whatever has all the classes of the first cell's parent: "a b" becomes ".a.b". Cells
  // that are added while scrolling turn white by the same rule.
  style.textContent = `.${[...cell.classList].join(".")} { background: #fff }`;
  document.head.append(style);
  // With a top of 200, a bottom of 1400 and a window 768 high, y is 484, a point that is in view.
  const { left, top, width, bottom } = grid.getBoundingClientRect();
  // Where the page scrolls, the grid goes on below the window.
  return { x: left + width * 0.7, y: (top + Math.min(bottom, innerHeight)) / 2 };
}
