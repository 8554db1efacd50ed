/*
 * Compares the editor's canvas with plain Fabric, each in a page of its own and on the same record
 * of 1,000 objects. Loads and strokes alternate between the two pages, undo and redo are timed on
 * the editor alone, and whole redraws come after the strokes. Most results are ratios, which
 * depend less on the speed of the machine than milliseconds do. The memory check comes last,
 * because it opens and closes other pages in the editor.
 */
import { join } from "node:path";
import type { Page } from "playwright-core";
import { bundle } from "../e2e/bundle";
import type { EditorWorkbench } from "../e2e/workbench/canvas/editor";
import type { CanvasSceneData } from "../src/canvas/page_format/canvas_scene_data";
import { median, percentile, type Bench } from "./bench";
import { makePage, openIsolated, timeStroke } from "./strokes";

/**
 * Only the type is taken: Fabric itself reaches the browser as a bundle.
 */
type Library = typeof import("fabric");
declare const window: Window & EditorWorkbench & { bundled: Library };

const OBJECTS = 1000;
const RUNS = 7;
const STROKES = 12;
const MOVES = 120;
const PAGES = 100;
/** Pages after which the browser has compiled what it will compile. */
const WARM_UP = 50;

/** The page being edited, each time against the bare canvas library in the same browser. */
export default {
  name: "Canvas with 1,000 objects",
  async run(kivora) {
    const root = join(import.meta.dirname, "..");
    const [engineScript, libraryScript] = await Promise.all([
      bundle(join(root, "e2e/workbench/canvas/editor.tsx")),
      bundle(join(root, "node_modules/fabric/dist/index.mjs")),
    ]);
    const engine = await openIsolated(kivora, engineScript);
    const library = await openIsolated(kivora, libraryScript);
    // Made once, in the library's page, and then handed to both, so that they load the very same
    // objects.
    const record = await library.evaluate(makePage, OBJECTS);

    const loads = { engine: [] as number[], library: [] as number[], undo: [] as number[] };
    // Library and engine take turns, so that a machine that slows down meanwhile slows both.
    for (let run = 0; run < RUNS; run++) {
      loads.library.push(await library.evaluate(loadWithLibrary, record));
      loads.engine.push(await engine.evaluate(loadWithEngine, record));
    }
    // Undo needs a step to take back, and a page just opened has none of its own.
    await engine.evaluate(changePage);
    for (let run = 0; run < RUNS; run++) loads.undo.push(await engine.evaluate(undoAndRedo));

    const moves = { engine: [] as number[], library: [] as number[] };
    for (let stroke = 0; stroke < STROKES; stroke++) {
      moves.library.push(...(await library.evaluate(timeStroke, [MOVES, stroke, "mouse"] as const)));
      moves.engine.push(...(await engine.evaluate(timeStroke, [MOVES, stroke, "pointer"] as const)));
    }
    const frames = {
      engine: await engine.evaluate(timeFrames),
      library: await library.evaluate(timeFrames),
    };
    // 200 objects are enough here, as the page is opened 150 times in all.
    const growth = await memoryGrowth(engine, { ...record, objects: record.objects.slice(0, 200) });

    // Divides two percentiles, not single pairs of runs: medians of 1.2 ms and 1 ms give 1.2,
    // which stays under a limit of 1.3.
    const ratio = (of: number[], to: number[], percent = 50) =>
      percentile(of, percent) / percentile(to, percent);
    return [
      { what: "A pointer move while drawing", value: median(moves.engine), unit: "ms" },
      {
        what: "… against the library's pencil",
        value: ratio(moves.engine, moves.library),
        unit: "times",
        limit: 1.3,
      },
      {
        what: "… at the 95th percentile",
        value: ratio(moves.engine, moves.library, 95),
        unit: "times",
        limit: 1.3,
      },
      { what: "Drawing the whole page anew", value: median(frames.engine), unit: "ms" },
      {
        what: "… against the library",
        value: ratio(frames.engine, frames.library),
        unit: "times",
        limit: 1.3,
      },
      { what: "Loading the page", value: median(loads.engine), unit: "ms" },
      { what: "… against the library", value: ratio(loads.engine, loads.library), unit: "times", limit: 0.5 },
      {
        what: "Undo or redo, against the library's load",
        value: ratio(loads.undo, loads.library),
        unit: "times",
        limit: 1.3,
      },
      { what: `Memory after ${PAGES} pages were opened and closed`, value: growth, unit: "MB", limit: 1 },
    ];
  },
} satisfies Bench;

// What follows runs in the browser.

async function loadWithLibrary(record: CanvasSceneData): Promise<number> {
  const { canvas } = window as unknown as { canvas: InstanceType<Library["Canvas"]> };
  const start = performance.now();
  await canvas.loadFromJSON(record);
  // Scale 1, with the origin moved to 512, 384, so that objects around the origin come into view.
  canvas.viewportTransform = [1, 0, 0, 1, 512, 384];
  // Draws at once instead of in the next frame, so the time includes the drawing.
  canvas.renderAll();
  return performance.now() - start;
}

async function loadWithEngine(record: CanvasSceneData): Promise<number> {
  const start = performance.now();
  // The copy is made after the clock has started, so its cost counts as part of the engine's load.
  await window.editor.open(structuredClone(record));
  return performance.now() - start;
}

async function changePage(): Promise<void> {
  const { editor } = window;
  const [first] = editor.scene.canvas.getObjects();
  editor.scene.canvas.remove(first);
  // Changes are reported with a delay. Without this the removal might not be a step yet when the
  // first undo comes.
  editor.scene.page.flushThrottledChanges();
}

async function undoAndRedo(): Promise<number> {
  const { editor } = window;
  const start = performance.now();
  await editor.change((state) => state.undo());
  await editor.change((state) => state.redo());
  // One undo and one redo were timed together: 80 ms for both count as 40 ms for each. The redo
  // also leaves the page as it was, ready for the next run.
  return (performance.now() - start) / 2;
}

/** As while an object is dragged. Reading a pixel waits until the page is really drawn. */
function timeFrames(): number[] {
  // Serves both pages: where there is no editor, the library's global canvas is drawn.
  const { editor, canvas } = window as unknown as {
    editor?: EditorWorkbench["editor"];
    canvas: InstanceType<Library["Canvas"]>;
  };
  const drawn = editor?.scene.canvas ?? canvas;
  return Array.from({ length: 20 }, () => {
    const start = performance.now();
    drawn.renderAll();
    drawn.getContext().getImageData(0, 0, 1, 1);
    return performance.now() - start;
  });
}

/** Megabytes that stay after pages came and went, once the first few have warmed everything up. */
async function memoryGrowth(page: Page, record: CanvasSceneData): Promise<number> {
  const devTools = await page.context().newCDPSession(page);
  const used = async () => {
    // What a canvas puts off until then still holds it.
    await page.evaluate(() => new Promise<unknown>((resolve) => requestIdleCallback(resolve)));
    // Without a collection, garbage that merely waits to be cleared would count as growth.
    await devTools.send("HeapProfiler.collectGarbage");
    return (await devTools.send("Runtime.getHeapUsage")).usedSize / 2 ** 20;
  };
  // Render, open and close form one round. The record is copied for each, so that no round gets an
  // object that an earlier one has changed or still holds.
  const openAndClose = (times: number) =>
    page.evaluate(
      async ([data, count]) => {
        const { editor } = window;
        for (let turn = 0; turn < count; turn++) {
          editor.render();
          await editor.open(structuredClone(data));
          editor.close();
        }
      },
      [record, times] as const,
    );
  await openAndClose(WARM_UP);
  // Taken after the 50 warm-up rounds: 30.2 MB here and 30.9 MB after 100 more make a growth of
  // 0.7 MB.
  const before = await used();
  await openAndClose(PAGES);
  return (await used()) - before;
}
