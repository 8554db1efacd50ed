/*
 * Measures the editor in a page built for it alone, with a server of its own, next to bare Fabric
 * in a second page. Each figure comes from a new browser context that openEditor signs in as the
 * demo student and closes afterwards, so no run inherits cache or strokes from another. Openings
 * are timed by the clock in the page, pointer moves by the script time the browser reports, and
 * undos by marks that timeFrames works with. Record and strokes come from the same helpers for
 * both pages, which makes their script times comparable.
 */
import { rm } from "node:fs/promises";
import { join } from "node:path";
import type { CDPSession, Page } from "playwright-core";
import { buildPiece } from "../e2e/build_piece";
import { bundle } from "../e2e/bundle";
// Only its types: the module runs in the page.
import type {} from "../e2e/workbench/creative_tools/editor";
import type { CanvasSceneData, SavedObject } from "../src/canvas";
import { DEMO } from "../service/people/demo";
import { startServer } from "../service/server";
import { startSession } from "../service/sessions";
import { median, type Bench, type BenchedKivora } from "./bench";
import { timeFrames } from "./processor_time";
import { makePage, openIsolated, timeStroke } from "./strokes";

const OBJECTS = 1000;
const OPENINGS = 5;
const STROKES = 10;
const MOVES = 120;
const UNDOS = 9;

/** The whole editor, as a student has it on a cheap tablet. */
export default {
  name: "Creative tools",
  async run(kivora) {
    const library = await openIsolated(
      kivora,
      await bundle(join(import.meta.dirname, "../node_modules/fabric/dist/index.mjs")),
    );
    const record = await library.evaluate(makePage, OBJECTS);
    const folder = await buildPiece("creative_tools/editor.tsx");
    // Port 0 lets the system choose a free one. The data lies inside the built folder, so removing
    // that folder at the end takes both away.
    const running = await startServer({ port: 0, dataFolder: join(folder, "data") }, { page: folder });
    const withEditor = (work: (page: Page, devTools: CDPSession) => Promise<number>) =>
      openEditor(kivora.browser, running, work);
    try {
      const openings: number[] = [];
      for (let run = 0; run < OPENINGS; run++) {
        openings.push(
          await withEditor(async (page, devTools) => {
            // Slows the processor only now, after openEditor has loaded the page and signed in, so
            // that the opening alone is slowed.
            await devTools.send("Emulation.setCPUThrottlingRate", { rate: 4 });
            return page.evaluate(timeOpening);
          }),
        );
      }
      const inLibrary = await scriptTimeOfMoves(library, "mouse");
      const inEditor = await withEditor(async (page) => {
        await openPage(page, record);
        return scriptTimeOfMoves(page, "pointer");
      });
      // Record and page size stay the same and only the objects differ, so the two undo rows show
      // what 1,000 objects add.
      const undoOn = (objects: SavedObject[]) =>
        withEditor(async (page, devTools) => {
          await openPage(page, { ...record, objects });
          return timeUndo(page, devTools);
        });
      return [
        { what: "From its call until one can draw", value: median(openings), unit: "ms", limit: 1500 },
        { what: `Script for a pointer move on ${OBJECTS} objects`, value: inEditor, unit: "ms" },
        { what: "… against the bare canvas library", value: inEditor / inLibrary, unit: "times", limit: 1.5 },
        { what: "Undo of a stroke on an empty page", value: await undoOn([]), unit: "ms", limit: 40 },
        { what: `… on ${OBJECTS} objects`, value: await undoOn(record.objects), unit: "ms", limit: 100 },
      ];
    } finally {
      // The server goes first, as its data lies in the folder that is removed next.
      await running.stop();
      await rm(folder, { recursive: true, force: true });
    }
  },
} satisfies Bench;

async function openEditor(
  browser: BenchedKivora["browser"],
  { url, service }: Awaited<ReturnType<typeof startServer>>,
  work: (page: Page, devTools: CDPSession) => Promise<number>,
): Promise<number> {
  const context = await browser.newContext({
    baseURL: url,
    viewport: { width: 1024, height: 768 },
    deviceScaleFactor: 2,
  });
  // The runner of these files names functions through a helper of its own, also those that run in the page.
  await context.addInitScript("globalThis.__name = (named) => named");
  const page = await context.newPage();
  await page.goto("/");
  // The page's script sets editorHost, and signing in before that would fail.
  await page.waitForFunction(() => "editorHost" in window);
  // A session made directly in the service spares each run the sign-in form.
  const token = startSession(service, { personId: DEMO.student, method: "password" });
  await page.evaluate(([authToken, id]) => editorHost.signIn(authToken, id), [token, DEMO.student] as const);
  const result = await work(page, await context.newCDPSession(page));
  await context.close();
  return result;
}

async function openPage(page: Page, record: CanvasSceneData): Promise<void> {
  const item = {
    item_id: "item.bench",
    pages: { objects: [{ item_page_id: "item_page.1", canvas_json: record }] },
  };
  await page.evaluate((post) => editorHost.open({ editedItem: post }), item);
  // With the pen chosen, the strokes that follow draw lines.
  await page.getByTestId(":pen-tool").click();
  await page.waitForTimeout(1000);
}

async function timeUndo(page: Page, devTools: CDPSession): Promise<number> {
  // The first line would cross the edge of the page, and make it larger.
  for (let line = 1; line <= UNDOS; line++) {
    // Nine strokes, one for each undo below.
    await page.evaluate(timeStroke, [MOVES, line, "pointer"] as const);
    // Until the stroke is a step of its own, and the page has a picture with it.
    await page.waitForTimeout(1000);
  }
  // Listens only from here on, and just once: a second call would add a second listener, and each
  // press would then be marked twice.
  await page.evaluate(markUndos);
  // Takes the lines back from the last to the first, with a second between presses so that one
  // undo is over before the next begins. With nine times, the median is the fifth smallest.
  const times = await timeFrames(devTools, async () => {
    for (let line = 0; line < UNDOS; line++) {
      await page.getByTestId(":undo-button").click();
      await page.waitForTimeout(1000);
    }
  });
  return median(times);
}

/** All that the page runs while somebody draws, also what it does a little later. */
async function scriptTimeOfMoves(page: Page, type: "mouse" | "pointer"): Promise<number> {
  const devTools = await page.context().newCDPSession(page);
  await devTools.send("Performance.enable");
  const scriptTime = async () => {
    const { metrics } = await devTools.send("Performance.getMetrics");
    // The browser gives the sum since measuring began, in seconds; this makes it milliseconds.
    // Only the difference between two readings says something about a stroke.
    return 1000 * metrics.find(({ name }) => name === "ScriptDuration")!.value;
  };
  const times: number[] = [];
  for (let stroke = 0; stroke < STROKES; stroke++) {
    const before = await scriptTime();
    await page.evaluate(timeStroke, [MOVES, stroke, type] as const);
    // Spread over the moves of the stroke: 60 ms more script after 120 moves are 0.5 ms a move.
    times.push(((await scriptTime()) - before) / MOVES);
    await page.waitForTimeout(1000);
  }
  return median(times);
}

// What follows runs in the browser.

/** From the press until the page and the buttons around it show that it was done. */
function markUndos(): void {
  // A button that is missing counts as off, just like one that carries aria-disabled.
  const isOn = (button: string) =>
    document.querySelector(`[data-testid=":${button}"]:not([aria-disabled])`) !== null;
  // Listens in the capture phase, so the mark is set before the button's own handler begins to
  // undo.
  addEventListener(
    "click",
    () => {
      performance.mark("starts");
      // Asks again in each frame until both buttons are on, and only then marks the end.
      requestAnimationFrame(function look() {
        if (isOn("redo-button") && isOn("green-check")) performance.mark("draws");
        else requestAnimationFrame(look);
      });
    },
    true,
  );
}

async function timeOpening(): Promise<number> {
  const start = performance.now();
  // Opens without an item, and so without the 1,000 objects: this is the time of the editor
  // itself.
  await editorHost.open();
  // The call may come back before the editor can be used, so the clock runs on until the green
  // check is there and enabled.
  while (!document.querySelector('[data-testid=":green-check"]:not([aria-disabled])')) {
    await new Promise(requestAnimationFrame);
  }
  return performance.now() - start;
}
