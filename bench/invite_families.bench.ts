import type { CDPSession, Page } from "playwright-core";
import { DEMO, DEMO_PASSWORD } from "../service/people/demo";
import type { Service } from "../service/service";
import { median, type Bench } from "./bench";

const CLASS_ID = "class.bench-families";
const STUDENTS = 150;
const RUNS = 5;
const TYPED = "somebody.of.the.family@mail.test";

/** A teacher on a cheap tablet invites the families of the largest class that there can be. */
export default {
  name: "Inviting the families of 150 students",
  async run({ service, openSlowly }) {
    fillFamilies(service);
    const { page, devTools } = await openSlowly("/#/login?role=teacher");
    await page.getByLabel("Email").fill("teacher@kivora.test");
    await page.getByLabel("Password", { exact: true }).fill(DEMO_PASSWORD);
    await page.keyboard.press("Enter");
    await page.getByTestId(":navSummaryTitle").waitFor();
    await page.waitForTimeout(5000);

    const opened: number[] = [];
    for (let run = 0; run < RUNS; run++) {
      opened.push(await page.evaluate(openScreen, `#/invite_families/${CLASS_ID}`));
      if (run === RUNS - 1) break;
      await page.evaluate((address) => (location.hash = address), `#/class/${DEMO.readingClub}`);
      await page.waitForTimeout(3000);
    }
    return [
      { what: "Until one can type", value: median(opened), unit: "ms", limit: 1000 },
      { what: "Script for each key", value: await timeKeys(page, devTools), unit: "ms", limit: 16 },
    ];
  },
} satisfies Bench;

/** Runs in the page. Ends when the first input has been drawn and the page listens. */
function openScreen(address: string): Promise<number> {
  return new Promise((done) => {
    const start = performance.now();
    const observer = new MutationObserver(() => {
      const input = document.querySelector<HTMLElement>(
        '[data-testid=":family-member-email-and-phone-input"]',
      );
      if (!input) return;
      observer.disconnect();
      requestAnimationFrame(() =>
        setTimeout(() => {
          input.focus();
          done(performance.now() - start);
        }),
      );
    });
    observer.observe(document.body, { childList: true, subtree: true });
    location.hash = address;
  });
}

async function timeKeys(page: Page, devTools: CDPSession): Promise<number> {
  await devTools.send("Performance.enable");
  const script = async () => {
    const { metrics } = await devTools.send("Performance.getMetrics");
    return 1000 * metrics.find(({ name }) => name === "ScriptDuration")!.value;
  };
  const input = page.getByTestId(":family-member-email-and-phone-input").nth(STUDENTS / 2);
  await input.focus();
  await page.waitForTimeout(2000);
  const before = await script();
  await input.pressSequentially(TYPED, { delay: 100 });
  return ((await script()) - before) / TYPED.length;
}

/** Every other student has somebody who is invited. */
function fillFamilies({ db, now }: Service): void {
  const create_date = now();
  db.transaction(() => {
    db.put("class", { class_id: CLASS_ID, class_name: "All of us", org_id: DEMO.school, create_date });
    db.put("class_member", {
      class_id: CLASS_ID,
      person_id: DEMO.teacher,
      role: "teacher",
      join_date: create_date,
    });
    for (let index = 0; index < STUDENTS; index++) {
      const person_id = `person.bench-family-${index}`;
      const contact = `family${index}@mail.test`;
      db.put("person", {
        person_id,
        first_name: "Student",
        last_name: String(index),
        photo: "kite",
        create_date,
        display_name: `Student ${index}`,
      });
      db.put("class_member", { class_id: CLASS_ID, person_id, role: "student", join_date: create_date });
      if (index % 2) continue;
      db.put("family_invite", {
        family_invite_id: `bench-${index}`,
        student_id: person_id,
        class_id: CLASS_ID,
        create_date,
        contact,
        contact_key: contact,
        status: "pending",
      });
    }
  });
}
