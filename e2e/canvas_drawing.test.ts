/*
 * Checks drawing and erasing in the editor with a mouse, fingers, a pen and a resting hand.
 * Results are looked at in two ways: as colours of the rendered canvas, and as the number of
 * strokes in each drawing layer of the saved page. Pictures for comparison stay in the browser
 * under a name, so no pixels travel to the test. The editor reports changes with a delay, so they
 * are flushed before the saved page is read or where a step of its own must end.
 */
import type { Page } from "playwright-core";
import { expect, test } from "./shared_pages";
import type { EditorWorkbench } from "./workbench/canvas/editor";

declare const window: Window & EditorWorkbench;

const piece = "canvas/editor.tsx";
const TOUCH = { hasTouch: true };
/** A point of the page isn't a whole number of pixels. */
const SHARP = { deviceScaleFactor: 1.5 };

type Point = [x: number, y: number];

/**
 * Presses at the first point and draws through the others. Eight moves for each part give the
 * brush points in between, as a hand would, instead of one jump.
 */
async function stroke(page: Page, ...points: Point[]): Promise<void> {
  await page.mouse.move(...points[0]);
  await page.mouse.down();
  for (const point of points.slice(1)) await page.mouse.move(...point, { steps: 8 });
  await page.mouse.up();
}

const takeEraser = (page: Page) =>
  page.evaluate(() => window.editor.set({ pen: { mode: "erase", color: "#000000", size: 40 } }));

const takePen = (page: Page) =>
  page.evaluate(() => window.editor.set({ pen: { mode: "default", color: "#cc3344", size: 10 } }));

/** The colour of the page at a point of the canvas, as [red, green, blue]. */
const colorAt = (page: Page, [x, y]: Point) =>
  page.evaluate(
    ([left, top]) => {
      const { canvas } = window.editor.scene;
      // Renders at once, for a render that was requested may not have happened yet.
      canvas.renderAll();
      // The canvas holds more pixels than the page on a sharp screen. With a factor of 1.5 the
      // point 290, 300 is read at 435, 450.
      const scale = canvas.getRetinaScaling();
      return [
        ...canvas
          .getContext()
          .getImageData(left * scale, top * scale, 1, 1)
          .data.slice(0, 3),
      ];
    },
    [x, y],
  );

/** Keeps a picture of the canvas under a name, for `differsFrom`. */
const photograph = (page: Page, name: string) =>
  page.evaluate((title) => {
    const { canvas } = window.editor.scene;
    canvas.renderAll();
    const { width, height } = canvas.getElement();
    window.editor.pictures[title] = canvas.getContext().getImageData(0, 0, width, height).data;
  }, name);

/** Whether the canvas now looks different. Edges may be off by a shade: saved numbers are rounded. */
async function differsFrom(page: Page, name: string): Promise<boolean> {
  // Replaces the last picture called "now". The other one must have been taken before, with the
  // canvas at the same size, since values are compared by their position.
  await photograph(page, "now");
  return page.evaluate((title) => {
    const { now, [title]: then } = window.editor.pictures;
    // One channel of one pixel that is off by more than 40 of 255 is enough.
    return now.some((value, index) => Math.abs(value - then[index]) > 40);
  }, name);
}

/**
 * The colour of takePen, #cc3344, in decimal numbers.
 */
const RED = [204, 51, 68];
const WHITE = [255, 255, 255];

/** The strokes of each drawing layer, from the lowest up. */
const layers = (page: Page) =>
  page.evaluate(() => {
    // Without this the latest stroke could be missing from the saved page.
    window.editor.scene.page.flushThrottledChanges();
    return window.editor.page.objects
      .filter(({ kivoraGroupType }) => kivoraGroupType === "drawing")
      .map(({ objects }) => objects!.length);
  });

test("what is drawn and erased is there after a change of page, undo, redo and a reload", async ({
  shared,
}) => {
  const page = await shared.open(piece, SHARP);
  await stroke(page, [100, 300], [400, 300]);
  await stroke(page, [250, 100], [250, 500]);
  await photograph(page, "drawn");
  // Ends the step with both strokes, so that the erasing becomes another one and can be undone
  // alone.
  await page.evaluate(() => window.editor.scene.page.flushThrottledChanges());
  await takeEraser(page);
  await stroke(page, [250, 300], [330, 300]);
  // The eraser goes from 250 to 330 and is 40 wide, so it clears the point at 290 and doesn't
  // reach the one at 120.
  expect(await Promise.all([colorAt(page, [290, 300]), colorAt(page, [120, 300])])).toEqual([WHITE, RED]);
  await photograph(page, "erased");
  expect(await differsFrom(page, "drawn")).toBe(true);

  // At once: the last change isn't reported yet.
  await page.evaluate(() => window.editor.change((state) => state.insertBlankPage()));
  expect(await colorAt(page, [120, 300])).toEqual(WHITE);
  // Takes back the blank page. The erasing must be there although it hadn't been reported when the
  // page was changed.
  await page.evaluate(() => window.editor.change((state) => state.undo()));
  expect(await differsFrom(page, "erased")).toBe(false);

  await page.evaluate(() => window.editor.change((state) => state.undo()));
  expect(await differsFrom(page, "drawn")).toBe(false);
  await page.evaluate(() => window.editor.change((state) => state.redo()));
  const stored = await page.evaluate(() => JSON.stringify(window.editor.page));
  await page.evaluate((record) => window.editor.open(JSON.parse(record)), stored);
  expect(await differsFrom(page, "erased")).toBe(false);
  // Loading and saving again must give the very same text, so nothing is added, lost or reordered
  // on the way.
  expect(await page.evaluate(() => JSON.stringify(window.editor.scene.page.serializeJSONOnly()))).toBe(
    stored,
  );
});

test("strokes share a layer until something lies above them, was erased, or the page was loaded", async ({
  shared,
}) => {
  const page = await shared.open(piece, TOUCH);
  await stroke(page, [100, 100], [200, 100]);
  await stroke(page, [100, 150], [200, 150]);
  expect(await layers(page)).toEqual([2]);

  await takeEraser(page);
  // A single tap of the eraser between the two lines: 40 wide, it reaches from 130 to 170 and so
  // cuts both edges without removing a stroke.
  await page.mouse.click(150, 150);
  expect(await colorAt(page, [150, 150])).toEqual(WHITE);
  await takePen(page);
  await stroke(page, [150, 100], [150, 200]);
  // The new stroke gets a layer of its own. In the erased one the hole would cut it too, but it
  // must be red at 150, 150.
  expect(await layers(page)).toEqual([2, 1]);
  expect(await colorAt(page, [150, 150])).toEqual(RED);

  await page.evaluate(() => window.editor.open(structuredClone(window.editor.page)));
  // 101 dots after loading. None joins a loaded layer; the first 100 share a new one, and the last
  // begins another because a layer takes no more.
  for (let x = 0; x < 101; x++) await page.mouse.click(300 + 2 * x, 100);
  expect(await layers(page)).toEqual([2, 1, 100, 1]);
});

test("whoever erases a whole drawing keeps what the teacher has drawn on the worksheet", async ({
  shared,
}) => {
  const page = await shared.open(piece);
  await stroke(page, [100, 100], [200, 100]);
  const eraseAll = () => page.evaluate(() => window.editor.scene.editing.eraseAll());
  await page.evaluate(() => {
    window.editor.scene.page.flushThrottledChanges();
    const sheet = structuredClone(window.editor.page);
    // Marks the topmost drawing as the teacher's before the page is opened again, so that what
    // follows is the student's.
    sheet.objects.at(-1)!.isOfWorksheet = true;
    return window.editor.open(sheet);
  });
  // The second round shows that drawing still works after everything was erased: again a layer
  // beside the teacher's, and again that one alone is left.
  for (const y of [200, 300]) {
    await stroke(page, [100, y], [200, y]);
    expect(await layers(page)).toEqual([1, 1]);
    await eraseAll();
    expect(await layers(page)).toEqual([1]);
  }
});

test("a drawing that reaches the page's edge is whole when it grows to the other side", async ({
  shared,
}) => {
  const page = await shared.open(piece);
  await stroke(page, [400, 300], [799, 300]);
  // Goes on in the layer of the first stroke and makes it grow to the left. Both far ends are
  // checked, as a clip that didn't follow would cut off one of them.
  await stroke(page, [400, 200], [20, 200]);
  expect(await Promise.all([colorAt(page, [60, 200]), colorAt(page, [760, 300])])).toEqual([RED, RED]);

  // Earlier versions have saved the page's edges as far to the side as the drawing had grown.
  await page.evaluate(() => {
    window.editor.scene.page.flushThrottledChanges();
    const saved = structuredClone(window.editor.page);
    saved.objects.at(-1)!.clipPath!.left = 300;
    return window.editor.open(saved);
  });
  expect(await colorAt(page, [60, 200])).toEqual(RED);
});

test("an eraser that goes on over drawings and a photo takes from the drawings only", async ({ shared }) => {
  const page = await shared.open(piece, TOUCH);
  await page.evaluate(async () => {
    const { editor, fabric } = window;
    // A plain green square serves as the photo, so the colour below the drawing is known: #00bb00
    // is 0, 187, 0.
    const photo = new fabric.Rect({ width: 300, height: 300, fill: "#00bb00" }).toDataURL();
    await editor.scene.adding.loadAssetData("image", photo);
    editor.scene.selection.deselectActiveObjects();
    editor.set({ drawingMode: "select" });
    editor.set({ drawingMode: "draw" });
  });
  await stroke(page, [200, 300], [600, 300]);
  await takeEraser(page);
  // The eraser starts before the stroke and ends after it, with the photo in between. At 400, 300
  // the red must be gone and the green must be whole.
  await stroke(page, [150, 300], [650, 300]);
  expect(await colorAt(page, [400, 300])).toEqual([0, 187, 0]);
});

test("a glowing stroke keeps its glow, and a tap makes a dot", async ({ shared }) => {
  const page = await shared.open(piece, TOUCH);
  await page.evaluate(() => window.editor.set({ pen: { mode: "glitter", color: "#0000ff", size: 20 } }));
  await stroke(page, [100, 200], [300, 200]);
  const [shadow, color] = await page.evaluate(() => {
    // A glowing stroke is saved as a white line whose shadow has the colour of the pen.
    const path = window.editor.scene.page.serializeJSONOnly().objects.at(-1)!.objects![0];
    return [path.shadow as { color: string; blur: number }, path.stroke];
  });
  expect([shadow.color, color]).toEqual(["#0000ff", "#ffffff"]);
  // The line is 20 wide and so ends 10 below its middle. A point 14 below lies in the glow, where
  // blue must outweigh red.
  const [red, , blue] = await colorAt(page, [200, 214]);
  expect(blue - red).toBeGreaterThan(40);

  await takePen(page);
  // Press and release at one point, without a move in between.
  await page.mouse.click(500, 400);
  expect(await colorAt(page, [500, 400])).toEqual(RED);
});

test("a see-through or glowing stroke looks the same while it is drawn and afterwards", async ({
  shared,
}) => {
  const page = await shared.open(piece, SHARP);
  // While a stroke is being drawn it is on the upper canvas, and afterwards on the lower one.
  // Laying both on each other gives what a person sees in either case.
  const photographBoth = (name: string) =>
    page.evaluate((title) => {
      const { canvas } = window.editor.scene;
      canvas.renderAll();
      const { width, height } = canvas.getElement();
      const both = Object.assign(document.createElement("canvas"), { width, height }).getContext("2d")!;
      both.drawImage(canvas.getElement(), 0, 0);
      both.drawImage(canvas.upperCanvasEl, 0, 0);
      window.editor.pictures[title] = both.getImageData(0, 0, width, height).data;
    }, name);

  for (const pen of [
    { mode: "default", color: "#ffcc00", alpha: 0.4, size: 30 },
    { mode: "glitter", color: "#0000ff", size: 20 },
  ] as const) {
    await page.evaluate((next) => window.editor.set({ pen: next }), pen);
    await page.mouse.move(200, 200);
    await page.mouse.down();
    // The last part crosses the first. A see-through stroke that was painted piece by piece would
    // be darker there, and would change when it is finished as one path.
    for (const [x, y] of [
      [500, 300],
      [300, 400],
      [350, 150],
    ])
      await page.mouse.move(x, y, { steps: 40 });
    await photographBoth("during");
    await page.mouse.up();
    await photographBoth("after");
    const different = await page.evaluate(() => {
      const { during, after } = window.editor.pictures;
      return during.filter((value, index) => Math.abs(value - after[index]) > 25).length / during.length;
    });
    // Smoothed edges may differ a little: of a million values, fewer than 500 may be off by more
    // than 25.
    expect(different).toBeLessThan(0.0005);
  }
});

test("a finger draws while another one rests on the page", async ({ shared }) => {
  const page = await shared.open(piece, TOUCH);
  const devTools = await page.context().newCDPSession(page);
  // Sends touches with an id for each finger, by which the page tells them apart. A start or a
  // move names all fingers that are down, an end the one that is lifted.
  const touch = (
    type: "touchStart" | "touchMove" | "touchEnd",
    ...touchPoints: { x: number; y: number; id: number }[]
  ) => devTools.send("Input.dispatchTouchEvent", { type, touchPoints });
  const palm = { x: 600, y: 500, id: 2 };
  await touch("touchStart", { x: 100, y: 100, id: 1 });
  await touch("touchMove", { x: 200, y: 100, id: 1 });
  await touch("touchStart", { x: 200, y: 100, id: 1 }, palm);
  await touch("touchMove", { x: 300, y: 100, id: 1 }, { ...palm, y: 400 });
  // The drawing finger leaves first: that ends the stroke.
  await touch("touchEnd", { x: 300, y: 100, id: 1 });
  expect(await layers(page)).toEqual([1]);
  await touch("touchEnd", palm);
  expect(await layers(page)).toEqual([1]);
  expect(await colorAt(page, [250, 100])).toEqual(RED);
  // The palm moved from 500 to 400 at x = 600, so a line of its own would run through this point.
  expect(await colorAt(page, [600, 450])).toEqual(WHITE);

  // Now the hand lies there first.
  await touch("touchStart", palm);
  // Two strokes while the palm stays down: lifting the finger must not make the palm the one that
  // draws.
  for (const y of [200, 300]) {
    await touch("touchStart", palm, { x: 100, y, id: 1 });
    await touch("touchMove", { ...palm, x: 605 }, { x: 300, y, id: 1 });
    await touch("touchEnd", { x: 300, y, id: 1 });
  }
  await touch("touchEnd", palm);
  for (const y of [200, 300]) expect(await colorAt(page, [250, y])).toEqual(RED);
  expect(await colorAt(page, [600, 500])).toEqual(WHITE);

  // It takes nothing away either.
  await takeEraser(page);
  // The hand rests on the line at 200 with the eraser chosen, while the finger wipes along the
  // line at 300. Only the second may lose its colour.
  const onStroke = { x: 250, y: 200, id: 2 };
  await touch("touchStart", onStroke);
  await touch("touchStart", onStroke, { x: 200, y: 300, id: 1 });
  await touch("touchMove", onStroke, { x: 300, y: 300, id: 1 });
  await touch("touchEnd", { x: 300, y: 300, id: 1 });
  await touch("touchEnd", onStroke);
  expect(await Promise.all([colorAt(page, [250, 200]), colorAt(page, [250, 300])])).toEqual([RED, WHITE]);
});

test("a pen draws and drags while the hand rests on the page, whichever came first", async ({ shared }) => {
  const page = await shared.open(piece, TOUCH);
  const devTools = await page.context().newCDPSession(page);
  // Mouse events that say they come from a pen, all at the height of 100. The button counts as
  // held until the release.
  const pen = (type: "mousePressed" | "mouseMoved" | "mouseReleased", x: number) =>
    devTools.send("Input.dispatchMouseEvent", {
      type,
      x,
      y: 100,
      pointerType: "pen",
      button: "left",
      buttons: type === "mouseReleased" ? 0 : 1,
      clickCount: 1,
    });
  // An empty list of points means that the hand has left the page.
  const hand = (type: "touchStart" | "touchMove" | "touchEnd", x = 600) =>
    devTools.send("Input.dispatchTouchEvent", {
      type,
      touchPoints: type === "touchEnd" ? [] : [{ x, y: 500 }],
    });
  // The hand's event falls between two moves of the pen, with the pen still pressed afterwards.
  const movePenWhile = async (handDoes: "touchStart" | "touchMove") => {
    await pen("mousePressed", 100);
    await pen("mouseMoved", 200);
    await hand(handDoes, 620);
    await pen("mouseMoved", 300);
  };

  await hand("touchStart");
  await movePenWhile("touchMove");
  await hand("touchEnd");
  // The pen goes on after the hand has left, so the stroke must reach 380 and not end with the
  // touch.
  await pen("mouseMoved", 400);
  await pen("mouseReleased", 400);
  expect(await colorAt(page, [380, 100])).toEqual(RED);
  // Halfway between the pen at 300, 100 and the hand at 600, 500. If their points were mixed into
  // one stroke, the line would pass here.
  expect(await colorAt(page, [450, 300])).toEqual(WHITE);

  await page.evaluate(async () => {
    await window.editor.open({ objects: [] });
    window.editor.set({ drawingMode: "select" });
    const { scene } = window.editor;
    // A box without a border in the colour that is looked for later. It is centred where the pen
    // presses, so a drag to 300 takes its centre there.
    const box = new window.fabric.Rect({ width: 80, height: 80, strokeWidth: 0, fill: "#cc3344" });
    scene.canvas.add(box);
    scene.view.viewport.centerObjectOnPoint(box, { x: 100, y: 100 });
  });
  // This time the pen is down first and the hand arrives during the drag.
  await movePenWhile("touchStart");
  await hand("touchEnd");
  await pen("mouseReleased", 300);
  expect(await colorAt(page, [300, 100])).toEqual(RED);
});

test("a quick stroke keeps its last bend when the finger is lifted", async ({ shared }) => {
  const page = await shared.open(piece, TOUCH);
  await page.evaluate(() => window.editor.open({ objects: [] }));
  await takePen(page);
  await page.mouse.move(100, 100);
  await page.mouse.down();
  // Moves without steps: the brush gets the corner at 200, 300 and the end, and nothing between
  // them.
  await page.mouse.move(200, 300);
  await page.mouse.move(300, 100);
  await page.mouse.up();
  // A curve from the middle of one side, 150, 200, to that of the other, 250, 200, bent towards
  // the corner, comes down to 0.25 × 200 + 0.5 × 300 + 0.25 × 200 = 250. A straight line to the
  // end would miss this point.
  expect(await colorAt(page, [200, 250])).toEqual(RED);
});

test("a stroke is kept when something ends it before the finger is lifted", async ({ shared }) => {
  const page = await shared.open(piece, TOUCH);
  const devTools = await page.context().newCDPSession(page);
  // Each of these is called while a finger is down in the middle of a stroke.
  const endings: Record<string, () => Promise<unknown>> = {
    "another tool": () => takeEraser(page),
    "the hand": () => page.evaluate(() => window.editor.set({ drawingMode: "select" })),
    "a picture that is selected": () =>
      page.evaluate(async () => {
        const { editor, fabric } = window;
        const photo = new fabric.Rect({ width: 300, height: 300 }).toDataURL();
        await editor.scene.adding.loadAssetData("image", photo, { setAsActiveObject: true });
        editor.set({ drawingMode: "select" });
      }),
    "the system": () => devTools.send("Input.dispatchTouchEvent", { type: "touchCancel", touchPoints: [] }),
  };
  for (const [ending, end] of Object.entries(endings)) {
    await page.evaluate(() => window.editor.open({ objects: [] }));
    await takePen(page);
    // Two of the endings leave the editor in "select", so each round has to choose drawing again.
    await page.evaluate(() => window.editor.set({ drawingMode: "draw" }));
    const touch = (type: "touchStart" | "touchMove", x: number) =>
      devTools.send("Input.dispatchTouchEvent", { type, touchPoints: [{ x, y: 100 }] });
    await touch("touchStart", 100);
    await touch("touchMove", 300);
    await end();
    const isDrawing = () => page.evaluate(() => window.editor.scene.canvas.isCurrentlyDrawing);
    // Polled, as the page may get to the end of the stroke a moment after the call returns.
    await expect.poll(isDrawing).toBe(false);
    // A cancelled touch is over already. In the other cases the finger is still down, and lifting
    // it must not add a second stroke.
    if (ending !== "the system") {
      await devTools.send("Input.dispatchTouchEvent", { type: "touchEnd", touchPoints: [] });
    }
    // The name stands on both sides so that a failure tells which ending it was.
    expect([ending, await layers(page), await colorAt(page, [200, 100])]).toEqual([ending, [1], RED]);
  }
});

test("what is drawn and erased while files come is kept with them", async ({ shared }) => {
  const page = await shared.open(piece, TOUCH);
  // beginStep gives a function that ends the step. A function can't be sent to the test, so a
  // handle keeps it in the page until it is called below.
  const step = await page.evaluateHandle(() => window.editor.scene.page.beginStep());
  await stroke(page, [100, 100], [300, 100]);
  await takeEraser(page);
  await stroke(page, [200, 50], [200, 150]);
  await step.evaluate((end) => end());
  // Both the stroke and the erasing happened inside the open step; one layer with one stroke is
  // what must be left of them.
  expect(await layers(page)).toEqual([1]);
  await page.evaluate(() => window.editor.open(structuredClone(window.editor.page)));
  // Also after loading, the eraser's path across x = 200 is white, and 120, well beside its 40
  // pixels, is still red.
  expect(await Promise.all([colorAt(page, [200, 100]), colorAt(page, [120, 100])])).toEqual([WHITE, RED]);
});
