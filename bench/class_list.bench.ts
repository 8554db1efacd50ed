/*
 * Times how long a pasted list of 150 names takes to appear, from the press on the confirming
 * button until the frame that shows them all. Each run fills a fresh class: pasteNames goes as far
 * as the question, confirm answers it inside timeFrames, and requestTimes then reads how long the
 * requests took. The main figure adds the median of the frames to that of the requests.
 */
import type { Page } from "playwright-core";
import { DEMO, DEMO_PASSWORD } from "../service/people/demo";
import type { Service } from "../service/service";
import { median, type Bench } from "./bench";
import { timeFrames } from "./processor_time";

const RUNS = 7;
/** As many as a class may have. */
const STUDENTS = 150;

/** A teacher pastes the names of a whole year into an empty class. */
export default {
  name: "Class list",
  async run(kivora) {
    // One class for each run, as the names stay in the class once they are added.
    const classes = Array.from({ length: RUNS }, (_, run) => makeClass(kivora.service, `class.bench-${run}`));
    const { page, devTools } = await kivora.openSlowly("/#/login?role=teacher", 1);
    await page.getByLabel("Email").fill("newteacher@kivora.test");
    await page.getByLabel("Password", { exact: true }).fill(DEMO_PASSWORD);
    await page.keyboard.press("Enter");
    await page.getByTestId(":navSummaryTitle").waitFor();
    // The sign-in still leads to the first class, and would take the page away from here.
    await page.waitForLoadState("networkidle");
    const requests: number[] = [];
    const frames: number[] = [];
    for (const classId of classes) {
      await pasteNames(page, classId);
      frames.push(...(await timeFrames(devTools, () => page.evaluate(confirm, STUDENTS))));
      requests.push(...(await page.evaluate(requestTimes)));
    }
    // The second row counts requests per run: 7 in 7 runs give 1, while names sent in two portions
    // would give 2.
    return [
      {
        what: `${STUDENTS} names at once until the list shows them, four times slower`,
        value: median(frames) + median(requests),
        unit: "ms",
        limit: 1000,
      },
      { what: `Requests for ${STUDENTS} names`, value: requests.length / RUNS, unit: "", limit: 1 },
    ];
  },
} satisfies Bench;

function makeClass({ db, now }: Service, class_id: string): string {
  const settings = JSON.stringify({ student_sign_in_mode_v2: "class_code" });
  db.put("class", { class_id, class_name: "Owls", settings, create_date: now() });
  db.put("class_member", { class_id, person_id: DEMO.newTeacher, role: "teacher", join_date: now() });
  return class_id;
}

async function pasteNames(page: Page, classId: string): Promise<void> {
  await page.goto(`/#/teacher_settings/manage_students/${classId}`);
  await page.getByText("Paste list of student names").click();
  const names = Array.from({ length: STUDENTS }, (_, index) => `Student ${index + 1}`);
  await page.getByLabel("Enter or paste student names").fill(names.join("\n"));
  await page.getByRole("button", { name: "Save" }).click();
  // The question has to stand there before confirm runs, which presses its button without waiting
  // for it.
  await page.getByText(`Add ${STUDENTS} students to your class?`).waitFor();
  await page.waitForLoadState("networkidle");
}

/** Runs in the browser. */
function confirm(students: number): Promise<void> {
  // Going to the next class changes only the hash, so the document keeps its list of requests.
  // Uncleared, the second run would count those of the first again.
  performance.clearResourceTimings();
  // Found before the press and kept, so that the observer watches this one dialog.
  const list = document.querySelector("textarea")!.closest("dialog")!;
  return new Promise((done) => {
    new MutationObserver((_changes, observer) => {
      // Students may come in several changes: at 149 it goes on waiting, at 150 it stops.
      if (list.querySelectorAll("[id^=student-]").length < students) return;
      observer.disconnect();
      requestAnimationFrame(() => {
        performance.mark("draws");
        // The frame itself is measured, too.
        setTimeout(done, 100);
      });
    }).observe(list, { childList: true, subtree: true });
    // The observer is in place before the press, so no change can slip by.
    performance.mark("starts");
    document.querySelector<HTMLElement>('[data-testid=":alert-confirm-button"]')!.click();
  });
}

/** Runs in the browser. */
function requestTimes(): number[] {
  // Other requests of the page are left out by name. The duration runs from the start of a request
  // to the end of its response.
  return performance
    .getEntriesByType("resource")
    .filter(({ name }) => name.includes("bulk_add_students"))
    .map(({ duration }) => duration);
}
