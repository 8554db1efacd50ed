/*
 * Checks that undo and redo on the canvas editor restore the right page while rebuilding as little
 * as they can. The first test makes a chain of different changes, flushes after each so that it
 * becomes a step of its own, then walks back and forth through all of them, comparing pixels,
 * positions and object identity. The second holds back a picture's response, so that one undo is
 * still waiting when a key is pressed and another undo begins.
 */
import type { Page } from "playwright-core";
import type { CanvasSceneData } from "../src/canvas";
import { expect, test } from "./workbench";
import type { EditorWorkbench } from "./workbench/canvas/editor";

declare const window: Window & EditorWorkbench;

async function stroke(page: Page, y: number): Promise<void> {
  await page.mouse.move(100, y);
  await page.mouse.down();
  await page.mouse.move(500, y + 60, { steps: 8 });
  await page.mouse.up();
}

/** Also after something was selected, which puts the pen away. */
const takePen = (page: Page, pen: EditorWorkbench["editor"]["inputs"]["pen"]) =>
  page.evaluate((taken) => {
    // Passing through select makes draw a change of mode even if the editor was drawing already.
    window.editor.set({ drawingMode: "select" });
    window.editor.set({ drawingMode: "draw", pen: taken });
  }, pen);

/** Each is a step of its own, and most touch one of many objects. */
const CHANGES: Record<string, (page: Page) => Promise<unknown>> = {
  "a glowing stroke": async (page) => {
    await takePen(page, { mode: "glitter", color: "#aa22cc", size: 12 });
    await stroke(page, 150);
  },
  "a second stroke in its layer": (page) => stroke(page, 250),
  "a third one": (page) => stroke(page, 60),
  "a label": (page) =>
    page.evaluate(() => {
      const { scene } = window.editor;
      scene.adding.addLabel({ x: 300, y: 200 }).set({ text: "Ägypten", fontSize: 70 });
      scene.selection.deselectActiveObjects();
    }),
  "a moved object, still selected": (page) =>
    page.evaluate(async () => {
      const { scene } = window.editor;
      // Left selected on purpose, so the next change and the later undo meet an active object.
      scene.canvas.setActiveObject(scene.canvas.getObjects("rect")[3]);
      await scene.editing.nudgeActiveObject("right", 60);
    }),
  "another order": (page) =>
    page.evaluate(() => {
      const { canvas } = window.editor.scene;
      const [, , lowest] = canvas.getObjects("rect");
      canvas.bringObjectToFront(lowest);
      // Fabric doesn't fire this event for changes made by code, so it is fired by hand to have
      // the new order recorded.
      canvas.fire("object:modified", { target: lowest });
    }),
  "a place that was erased": async (page) => {
    await takePen(page, { mode: "erase", color: "#000000", size: 30 });
    await stroke(page, 170);
  },
  "another background": (page) =>
    page.evaluate(() =>
      window.editor.scene.editing.changeBackground([{ color: "#ffee88", offset: 0 }], "gradient"),
    ),
  "a stroke above all that": async (page) => {
    await takePen(page, { mode: "default", color: "#113388", size: 20 });
    await stroke(page, 120);
  },
  "and one across it": (page) => stroke(page, 140),
};

test("undo and redo leave alone what they don't change, and the page looks as if all of it was drawn anew", async ({
  workbench,
}) => {
  // Where a point of the page isn't a whole number of pixels, a part that is drawn alone could show its edges.
  const page = await workbench.open("canvas/editor.tsx", { deviceScaleFactor: 1.25 });
  await page.evaluate(async () => {
    // Ten columns and six rows, 90 apart. Number 23, for example, stands at 3 * 90 - 400 = -130
    // and 2 * 90 - 250 = -70, turned by 23 degrees, with hue 138.
    const objects = Array.from({ length: 60 }, (_, index) => ({
      type: "rect",
      left: (index % 10) * 90 - 400,
      top: Math.floor(index / 10) * 90 - 250,
      width: 70,
      height: 70,
      angle: index,
      strokeWidth: 0,
      fill: `hsl(${index * 6} 70% 60%)`,
    }));
    await window.editor.open({ backgroundColor: "#ffffff", objects });
  });
  const names = Object.keys(CHANGES);
  for (const change of Object.values(CHANGES)) {
    await change(page);
    // Changes are gathered with a delay; without the flush two of them could end up in one step,
    // and the names would no longer fit the steps.
    await page.evaluate(() => window.editor.scene.page.flushThrottledChanges());
  }
  const travel = (direction: "undo" | "redo") =>
    page.evaluate(async (way) => {
      const { editor } = window;
      const { canvas } = editor.scene;
      const pixels = () => {
        const { width, height } = canvas.getElement();
        return canvas.getContext().getImageData(0, 0, width, height).data;
      };
      // Compares only type, position and width. The closing bracket is cut off the expected list
      // before startsWith, so the canvas may hold further objects after the expected ones, but
      // none before or between them.
      const places = ({ objects }: CanvasSceneData) =>
        JSON.stringify(objects.map(({ type, left, top, width }) => [type, left, top, width]));
      // Remembers the objects themselves, not their data, so that an object that was built again
      // counts as new. More than 50 have to be the same afterwards.
      const before = new Set(canvas.getObjects());
      await editor.change((state) => state[way]());
      // Has to be read before renderAll, which would replace what the undo itself has left on the
      // canvas.
      const shown = pixels();
      canvas.renderAll();
      const drawnAnew = pixels();
      return {
        // Edges may be off by a shade.
        isClean: shown.every((value, index) => Math.abs(value - drawnAnew[index]) < 40),
        isRight: places(editor.scene.page.serializeJSONOnly()).startsWith(places(editor.page).slice(0, -1)),
        isKept: canvas.getObjects().filter((object) => before.has(object)).length > 50,
      };
    }, direction);
  const results: [string, unknown][] = [];
  for (const name of names.toReversed()) results.push([`without ${name}`, await travel("undo")]);
  for (const name of names) results.push([`with ${name}`, await travel("redo")]);
  // The expected list takes its names from the results, so a failure shows the outcome of all
  // steps at once, by name.
  expect(results).toEqual(results.map(([name]) => [name, { isClean: true, isRight: true, isKept: true }]));
});

test("while a page waits for a picture keys change nothing on it, and another undo builds only what it changes", async ({
  workbench,
}) => {
  const page = await workbench.open("canvas/editor.tsx");
  // The route reads this variable at each request: it is settled while the page opens, and is
  // replaced by a pending promise before the undo.
  let pictureComes = Promise.resolve();
  await page.route("**/slow.svg", async (route) => {
    await pictureComes;
    const body = '<svg xmlns="http://www.w3.org/2000/svg" width="10" height="10"/>';
    // Without no-store the browser could take the picture from its cache the second time, and
    // nothing would wait.
    await route.fulfill({ body, contentType: "image/svg+xml", headers: { "cache-control": "no-store" } });
  });
  await page.evaluate(async () => {
    const { editor } = window;
    const rect = { type: "rect", width: 50, height: 50 };
    const picture = { type: "image", src: "/slow.svg", width: 10, height: 10 };
    await editor.open({ objects: [{ ...rect, left: 0 }, { ...rect, left: 100 }, picture] });
    const { canvas, editing, page: shown } = editor.scene;
    const [first] = canvas.getObjects("rect");
    canvas.setActiveObject(first);
    await editing.nudgeActiveObject("right", 10);
    shown.flushThrottledChanges();
    // The removal is the second step, after the nudge of the first rectangle. Undoing it needs the
    // picture again.
    editing.remove(...canvas.getObjects("image"));
    shown.flushThrottledChanges();
  });

  let letPictureCome = () => {};
  // The executor runs at once, so letPictureCome can be called as soon as this line is done.
  pictureComes = new Promise((resolve) => (letPictureCome = resolve));
  // The handle keeps the unfinished promise in the page. As it sits inside an object, it isn't
  // awaited here, and the picture can be released afterwards.
  const undone = await page.evaluateHandle(async () => {
    const { editor } = window;
    const { canvas } = editor.scene;
    const [, second] = canvas.getObjects("rect");
    canvas.setActiveObject(second);
    // Not awaited: this undo brings the picture back and hangs on its request while the key and
    // the next undo follow.
    void editor.change((state) => state.undo());
    await editor.scene.editing.nudgeActiveObject("right", 10);
    const shown = editor.change((state) => state.undo()).then(() => canvas.getObjects("rect"));
    return { shown, second };
  });
  letPictureCome();
  const result = await undone.evaluate(async ({ shown, second }) =>
    (await shown).slice(0, 2).map((rect) => [rect.left, rect === second]),
  );
  // The first rectangle is back from 10 to 0. The second is still at 100, so the key did nothing,
  // and it is the very same object as before.
  expect(result).toEqual([
    [0, false],
    [100, true],
  ]);
});
