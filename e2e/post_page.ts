import type { Page } from "playwright-core";
import { expect } from "vitest";

/** The steps of a post that is being made, as a person takes them. */

/** Waits by the page's own clock: on a busy machine what it does a moment later is late, too. */
export const pass = (page: Page, milliseconds: number) =>
  page.evaluate((time) => new Promise((done) => setTimeout(done, time)), milliseconds);

/** What the browser keeps of work that isn't sent yet: nothing, until its files are there, too. Runs in the page. */
export const readUnfinishedWork = async (store: "posts" | "activities" | "voices") => {
  const read = (name: string, table: string, ask: (table: IDBObjectStore) => IDBRequest) =>
    new Promise<string>((resolve) => {
      const opening = indexedDB.open(name);
      // Kivora itself makes it.
      opening.addEventListener("upgradeneeded", () => opening.transaction!.abort());
      opening.addEventListener("error", () => resolve(""));
      opening.addEventListener("success", () => {
        const { result: database } = opening;
        const request = ask(database.transaction(table).objectStore(table));
        request.addEventListener("success", () => {
          database.close();
          resolve(JSON.stringify(request.result));
        });
      });
    });
  const work = await read("kivora-unfinished-posts", store, (table) => table.getAll());
  const parts = [...work.matchAll(/"keptParts":\[(.*?)\]/g)].flatMap(([, names]) => names!.split(","));
  const stored = parts.length
    ? await read("kivora-unfinished-files", "files", (table) => table.getAllKeys())
    : "";
  return parts.every((name) => stored.includes(name)) ? work : "";
};

export const unfinishedWork = (page: Page, store: "posts" | "activities") =>
  page.evaluate(readUnfinishedWork, store);

/** From then on a drawing outlives its page. */
export const waitForAutosave = (page: Page, content = '"kivoraGroupType":"drawing"') =>
  expect.poll(() => unfinishedWork(page, "posts")).toContain(content);

export async function beginPost(page: Page, classId: string, kind: string): Promise<void> {
  await page.goto(`/#/item/new/class/${classId}`);
  await page.getByTestId(`:choose-type-${kind}`).click();
}

/** The editor shows its page, and one can draw on it. */
export async function waitForCanvas(page: Page): Promise<void> {
  await page.locator('[data-testid=":green-check"]:not([aria-disabled])').waitFor();
}

export async function draw(page: Page, x = 400, y = 250): Promise<void> {
  await waitForCanvas(page);
  await page.mouse.move(x, y);
  await page.mouse.down();
  await page.mouse.move(x + 200, y + 120, { steps: 8 });
  await page.mouse.up();
}

/** Each press on the menu of a text gives that the focus anew a moment later: some phones open their keyboard only then. */
export const waitForCursor = (page: Page) => page.locator("textarea:focus").waitFor();

/** Forty lines, to and fro as children draw them: only those make a drawing large. */
export async function scribble(page: Page): Promise<void> {
  await waitForCanvas(page);
  const devTools = await page.context().newCDPSession(page);
  const line = ["mousePressed", ...Array<"mouseMoved">(100).fill("mouseMoved"), "mouseReleased"] as const;
  let step = 0;
  for (let count = 0; count < 40; count++) {
    await Promise.all(
      line.map((type) => {
        step++;
        return devTools.send("Input.dispatchMouseEvent", {
          type,
          x: 500 + 300 * Math.sin(step ** 2),
          y: 350 + 150 * Math.cos(step ** 2),
          button: "left",
          // Now with Shift, now without: the browser makes one of all moves that look alike.
          modifiers: step % 2 ? 8 : 0,
        });
      }),
    );
  }
  await devTools.detach();
}

/** The check button of the editor, and that of the steps after it. */
export const pressDone = (page: Page) => page.getByTestId(":green-check").click();
export const pressNext = (page: Page) =>
  page.getByRole("button", { name: "Save and go to next page" }).click();

/** Files go up while people work on. Whoever presses Done before the storage knows of them has to press again. */
export function waitForUploads(page: Page, count = 1): Promise<unknown> {
  let missing = count;
  return page.waitForResponse((reply) => /\/upload\//.test(reply.url()) && reply.ok() && --missing === 0);
}

/** Closes the tab over what somebody has begun. Answers the next one. */
export async function closeOver(page: Page, content?: string): Promise<Page> {
  await waitForAutosave(page, content);
  await page.close();
  return page.context().newPage();
}

/** What the next tab asks then. */
export const isOffered = (page: Page) => page.getByText("Would you like to continue where you left off?");
export const answerOffer = (page: Page, name: string) =>
  page.getByRole("button", { name, exact: true }).click();

/** One press alone throws nothing away. */
export async function deleteOffered(page: Page): Promise<void> {
  await answerOffer(page, "Delete");
  await page.getByRole("alertdialog").getByRole("button", { name: "Delete" }).click();
  await isOffered(page).waitFor({ state: "detached" });
}

/** The post is sent, and a class feed follows. */
export async function waitForFeed(page: Page): Promise<void> {
  await page.waitForURL(/#\/(student\/feed|class)\//);
  // The editor goes a moment later, and would be taken for the next one.
  await page.getByTestId(":green-check").waitFor({ state: "detached" });
}

export async function chooseFiles(
  page: Page,
  files: { name: string; mimeType: string; buffer: Buffer }[],
): Promise<void> {
  const chooser = page.waitForEvent("filechooser");
  await page.getByText("Select from Computer").click();
  await (await chooser).setFiles(files);
}
