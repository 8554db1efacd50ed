/*
 * Fills one conversation with 2000 messages and measures in a slowed browser how long it takes to
 * open, how many messages can be loaded, and how much script a letter and a menu cost. The steps
 * share one page and build on each other: signing in, opening the conversation five times, then
 * leafing back to its beginning. Typing and the menu are measured last, because they are meant to
 * be tried with all those messages in the page.
 */
import { addMessage } from "../service/messaging/messages";
import { DEMO, DEMO_PASSWORD } from "../service/people/demo";
import type { Service } from "../service/service";
import { median, type Bench } from "./bench";

const MESSAGES = 2000;
const NEWEST = "The newest of them all.";
const RUNS = 5;
const LETTERS = 60;

/** A teacher on a cheap tablet opens a talk of many months, reads it from its beginning and answers. */
export default {
  name: `A conversation of ${MESSAGES} messages in the browser`,
  async run({ service, openSlowly }) {
    const path = `/c/${fillConversation(service)}`;
    const { page } = await openSlowly("/#/login?role=teacher");
    await page.getByLabel("Email").fill("teacher@kivora.test");
    await page.getByLabel("Password", { exact: true }).fill(DEMO_PASSWORD);
    await page.keyboard.press("Enter");
    await page.getByTestId(":navSummaryTitle").waitFor();

    const opened: number[] = [];
    for (let run = 0; run < RUNS; run++) {
      // Each run starts from another address with a full page load, so the conversation isn't
      // already open. The second of waiting lets the work of that load settle before the clock
      // starts.
      await page.goto("/c/conv.draft");
      await page.getByTestId(":conversation-list-item").first().waitFor();
      await page.waitForTimeout(1000);
      opened.push(await page.evaluate(openConversation, { path, newest: NEWEST }));
    }
    const shown = await page.evaluate(loadAll, MESSAGES);
    return [
      { what: "Newest messages", value: median(opened), unit: "ms", limit: 1000 },
      { what: "Messages in the page after leafing to the first", value: shown, unit: "" },
      {
        what: "Script for a letter in the composer below them",
        value: median(await page.evaluate(typeLetters, LETTERS)),
        unit: "ms",
        limit: 8,
      },
      { what: "Script for the menu of a message", value: await page.evaluate(openMenu), unit: "ms" },
    ];
  },
} satisfies Bench;

/** Of the teacher and a parent alone. */
function fillConversation(service: Service): string {
  // Two members in all, and both of them these two. A group of three that holds both would have a
  // sum of 2 but a count of 3, and is left out.
  const people = { teacher: DEMO.teacher, family: DEMO.family };
  const { conversation_id: conversationId } = service.db.get<{ conversation_id: string }>(
    `SELECT conversation_id FROM conversation_person GROUP BY conversation_id
     HAVING count(*) = 2 AND sum(person_id IN (@teacher, @family)) = 2`,
    people,
  )!;
  for (let number = 1; number <= MESSAGES; number++) {
    // Numbers 3, 6, 9 and so on come from the family, the others from the teacher. The newest,
    // 2000, leaves a remainder of 2 and is the teacher's.
    const authorId = number % 3 ? DEMO.teacher : DEMO.family;
    const content = number < MESSAGES ? `${number}: the beans have grown again today.` : NEWEST;
    addMessage(service, { conversationId, authorId, content });
  }
  return conversationId;
}

/* What follows runs in the browser. */

/** Answers how long it took until the newest message stood there. */
async function openConversation({ path, newest }: { path: string; newest: string }): Promise<number> {
  const begin = performance.now();
  history.pushState(null, "", path);
  // `pushState` itself fires no event, so the page is told of the new address by hand.
  dispatchEvent(new PopStateEvent("popstate"));
  let isThere = false;
  // After 20 seconds it gives up and answers the time passed, which is far above the limit of 1000
  // ms and so shows up as exceeded.
  while (!isThere && performance.now() - begin < 20_000) {
    await new Promise(requestAnimationFrame);
    const texts = document.querySelectorAll('[role="log"] [data-testid=":msg-bubble-contents"]');
    isThere = [...texts].at(-1)?.textContent === newest;
  }
  return performance.now() - begin;
}

async function loadAll(count: number): Promise<number> {
  const scroller = document.querySelector('[role="log"]')!.parentElement!;
  // A live collection: its length grows with the page, without another query.
  const shown = scroller.getElementsByTagName("time");
  const begin = performance.now();
  while (shown.length < count && performance.now() - begin < 120_000) {
    // A negative position moves a scroller whose content starts at its lower end. The browser
    // stops at the upper edge, so the full height is enough to get there.
    scroller.scrollTop = -scroller.scrollHeight;
    await new Promise(requestAnimationFrame);
  }
  return shown.length;
}

async function typeLetters(count: number): Promise<number[]> {
  const field = document.querySelector<HTMLTextAreaElement>('[data-testid=":msg-input-text"]')!;
  const times: number[] = [];
  for (let letter = 0; letter < count; letter++) {
    // `setRangeText` changes the field without firing `input`, so the event is sent separately and
    // only its handling is timed.
    field.setRangeText("a", field.value.length, field.value.length, "end");
    const begin = performance.now();
    field.dispatchEvent(new InputEvent("input", { bubbles: true }));
    // What it changes is drawn at the end of the task.
    await Promise.resolve();
    times.push(performance.now() - begin);
    // Waiting for a frame lets the page be painted between two letters. The time was noted before,
    // so painting isn't part of it.
    await new Promise(requestAnimationFrame);
  }
  return times;
}

async function openMenu(): Promise<number> {
  const begin = performance.now();
  [...document.querySelectorAll<HTMLElement>('[data-testid=":msg-bubble-options"]')].at(-1)!.click();
  await Promise.resolve();
  return performance.now() - begin;
}
