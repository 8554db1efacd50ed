/*
 * Drives a drawing page in a real browser with mouse, keys, wheel and touches, and checks what
 * becomes of the shapes, labels and question objects on it. A test typically opens the workbench
 * page, adds an object through window.editor, sends input at page pixels and reads the outcome
 * from the canvas or from the saved page. Objects are measured in units of their own: at the usual
 * size 1024 of them fill the 600 pixels of height, with zero in the middle. Changes reach the
 * saved page and the undo steps with a delay, so tests flush them or poll before relying on
 * either.
 */
import type { Textbox } from "fabric";
import type { Page } from "playwright-core";
import type { Question } from "../src/canvas/questions/question";
import { clickTwiceAt, tapFast } from "./fast_presses";
import { pass } from "./post_page";
import { expect, test } from "./shared_pages";
import type { EditorWorkbench } from "./workbench/canvas/editor";

declare const window: Window & EditorWorkbench;

type Point = [x: number, y: number];

/** A page in select mode with one object in its middle; returns where a named handle of it is. */
async function openWith(page: Page, id: string): Promise<void> {
  // The function runs in the browser and can't see the variables of the test, so the id goes in as
  // an argument. Nothing is cleared first: an object from an earlier call stays below the new one,
  // which is why loops over cases delete theirs before they come here again.
  await page.evaluate(async (shapeId) => {
    const { editor, SHAPES, shapeUtils } = window;
    editor.set({ drawingMode: "select", pen: { mode: "select", color: "#000000", size: null } });
    const row = SHAPES.find((candidate) => candidate.id === shapeId)!;
    const { shape } = await shapeUtils.getShapeFromShapeDescriptor(row, editor.inputs.shapeStylePreset!);
    // The point is in pixels, the middle of a canvas of 800 by 600, and becomes 0, 0 in the units
    // of the objects. Afterwards the new object is the selected one, which handle and activeObject
    // count on.
    editor.scene.adding.addShape(shape, { x: 400, y: 300 });
  }, id);
}

/**
 * Reads the place of a control from fabric's oCoords, which are in pixels of the canvas, so the
 * mouse can go there without conversion. It throws when nothing is selected. Moving, turning or
 * scaling the object moves its controls, so a place has to be read again after each of these.
 */
const handle = (page: Page, name: string): Promise<Point> =>
  page.evaluate((key) => {
    const { x, y } = window.editor.scene.selection.getActiveObject()!.oCoords[key];
    return [x, y];
  }, name);

/**
 * Both points are in pixels, and the second is a distance, not a target. The eight steps make the
 * browser report movements on the way, as a hand would, instead of one jump. A drag of 100 to the
 * right thus passes a point every 12.5 pixels.
 */
async function drag(page: Page, from: Point, by: Point): Promise<void> {
  await page.mouse.move(...from);
  await page.mouse.down();
  await page.mouse.move(from[0] + by[0], from[1] + by[1], { steps: 8 });
  await page.mouse.up();
}

const dragHandle = async (page: Page, name: string, by: Point) => drag(page, await handle(page, name), by);

/**
 * Sizes and scales are rounded to hundredths so that they can be compared with plain numbers,
 * while angle, left and top stay exact. These are units of the object, not pixels. With nothing
 * selected the result is undefined.
 */
const activeObject = (page: Page) =>
  page.evaluate(() => {
    const object = window.editor.scene.selection.getActiveObject();
    if (!object) return undefined;
    const { type, width, height, scaleX, scaleY, angle, left, top } = object;
    const round = (value: number) => Math.round(value * 100) / 100;
    const [w, h] = [round(width), round(height)];
    return { type, width: w, height: h, scaleX: round(scaleX), scaleY: round(scaleY), angle, left, top };
  });

const message = (page: Page) =>
  page.evaluate(() => window.editor.scene.selection.activeObjectStatusMessage?.text);

test("shapes are resized as they are meant to be", async ({ shared }) => {
  const page = await shared.open("canvas/editor.tsx");
  // Distances are in pixels, but expected sizes are in units, and a unit is 600 / 1024 = 0.5859
  // pixels. The heart's handle goes 150 * 0.5859 = 87.9 pixels, which is 150 units, and as that
  // doubles scaleX, the heart is 150 units wide to begin with.
  const cases: [shape: string, handle: string, by: Point, expected: object][] = [
    // Drawn anew, within limits of their own.
    ["line", "mb", [0, 300], { height: 50, scaleY: 1 }],
    ["line", "mb", [0, -30], { height: 30, scaleY: 1 }],
    ["arrow", "mr", [-300, 0], { width: 112.5, height: 100, scaleX: 1 }],
    ["arrow", "br", [-300, -300], { width: 64, height: 24 }],
    ["rounded-rect", "ml", [300, 0], { width: 50, scaleX: 1 }],
    // Scaled, in proportion or not.
    ["heart", "mr", [150 * 0.5859, 0], { scaleX: 2, scaleY: 1 }],
    ["ones", "br", [-18, -18], { scaleX: 0.1, scaleY: 0.1 }],
    ["square", "br", [-56, -56], { scaleX: 0.25, scaleY: 0.25 }],
  ];
  for (const [shape, control, by, expected] of cases) {
    await openWith(page, shape);
    await dragHandle(page, control, by);
    const actual = await activeObject(page);
    // Spreading the actual values below the expected ones compares only the properties that a case
    // names, since the others are held against themselves. Shape and handle are in the arrays so
    // that a failure tells which case it was.
    expect([shape, control, actual]).toEqual([shape, control, { ...actual, ...expected }]);
    await page.evaluate(() => window.editor.scene.editing.deleteActiveObject());
  }
});

test("objects turn in their own steps or catch at quarter turns, and by a tap", async ({ shared }) => {
  const page = await shared.open("canvas/editor.tsx");
  const turned = await page.evaluate(() => {
    const { Rect } = window.fabric;
    // Pairs of a step and the angle asked for. With steps of 30, 44 goes down to 30 and 46 up to
    // 60. Without a step, 93 is close enough to a quarter turn to become 90 and 96 is not, while
    // 359 becomes 360 rather than 0.
    const angles = [44, 46]
      .map((angle) => [30, angle])
      .concat([
        [0, 93],
        [0, 96],
        [0, 359],
      ]);
    return angles.map(([snapAngle, angle]) => {
      // Spreading a step of 0 adds nothing, so these rectangles have no snapAngle set on them at
      // all and show what happens by default.
      const rect = new Rect({ width: 10, height: 10, ...(snapAngle && { snapAngle }) });
      rect.rotate(angle);
      return rect.angle;
    });
  });
  expect(turned).toEqual([30, 60, 90, 96, 360]);

  await openWith(page, "square");
  await page.mouse.click(...(await handle(page, "mtr")));
  expect((await activeObject(page))!.angle).toBe(-30);
  // The tap has turned the square and its handle with it, so the place is read anew. This time the
  // button stays down for a while before it is let go, which doesn't count as a tap: the angle is
  // still -30.
  await page.mouse.move(...(await handle(page, "mtr")));
  await page.mouse.down();
  await pass(page, 250);
  await page.mouse.up();
  expect((await activeObject(page))!.angle).toBe(-30);
});

test("what is let go beyond the page can be taken again, and undo brings it back", async ({ shared }) => {
  const page = await shared.open("canvas/editor.tsx");
  // The middle of the topmost object in pixels. The viewport transform is part of it, so the
  // result can serve as a place for the mouse at every zoom. It goes by stacking order and not by
  // selection, because the object is deselected between the drags.
  const center = () =>
    page.evaluate(() => {
      const { canvas } = window.editor.scene;
      const { x, y } = canvas.getObjects().at(-1)!.getCenterPoint().transform(canvas.viewportTransform);
      return [Math.round(x), Math.round(y)] as Point;
    });
  // The distances would carry the middle far off a page of 800 by 600: 400 + 700 is 1100 for the
  // first heart. The cases differ in what makes the outline hard to reckon with, such as a turn, a
  // large scale or an enlarged view.
  const cases: [change: { shape: string; angle?: number; scale?: number; zoom?: number }, by: Point][] = [
    [{ shape: "heart" }, [700, 0]],
    [{ shape: "star", angle: 45 }, [700, 410]],
    [{ shape: "line", angle: 30 }, [0, 410]],
    [{ shape: "heart", scale: 6 }, [850, 410]],
    [{ shape: "heart", zoom: 2 }, [850, 410]],
  ];
  for (const [{ shape, angle = 0, scale = 1, zoom = 1 }, by] of cases) {
    await openWith(page, shape);
    await page.evaluate(
      ([turn, factor, level]) => {
        const { scene } = window.editor;
        const object = scene.selection.getActiveObject()!;
        object.rotate(turn);
        object.scale(factor);
        scene.editing.changed(object);
        scene.view.viewport.zoomTo(level);
        // Closes the step of undo that holds the adding, turning and scaling. Without it the first
        // drag could become part of that step, and undoing would go back further than to the place
        // noted in `before`.
        scene.page.flushThrottledChanges();
      },
      [angle, scale, zoom],
    );
    const before = await center();
    await drag(page, before, by);
    await page.evaluate(() => {
      const { scene } = window.editor;
      scene.selection.deselectActiveObjects();
      // Ends the first drag as a change of its own, so that the two drags make two steps of undo.
      scene.page.flushThrottledChanges();
    });
    const [x, y] = await center();
    // Takes hold 10 pixels inside the page where the middle has gone beyond it. For a middle at
    // 850, 300 that is 790, 300. The object has to be under this point, or the next drag would
    // move nothing, so this is the test of being within reach.
    const edge: Point = [Math.min(x, 790), Math.min(y, 590)];
    await drag(page, edge, [-200, -100]);
    // The second drag has to arrive in full. Were the object held back or moved again on the way,
    // its middle would not be exactly 200 and 100 pixels from where the first drag left it.
    expect([shape, scale, zoom, await center()]).toEqual([shape, scale, zoom, [x - 200, y - 100]]);

    await page.evaluate(async () => {
      const { editor } = window;
      editor.scene.page.flushThrottledChanges();
      // One undo for each drag. After both, the middle has to be where it was before the first
      // one, not where the limit at the edge had put it.
      await editor.change((state) => state.undo().undo());
    });
    expect([shape, scale, zoom, await center()]).toEqual([shape, scale, zoom, before]);
    await page.evaluate(() => {
      const { scene } = window.editor;
      // The zoom of one case would otherwise last into the next, where the object is added at a
      // point in pixels. The object goes too, since center looks at the topmost one.
      scene.view.zoomFullyOut();
      scene.editing.remove(scene.canvas.getObjects().at(-1)!);
    });
  }

  // Of a plain label its word is all that can be seen.
  await page.evaluate(() => {
    const { editor, StylePreset } = window;
    editor.set({ labelStylePreset: new StylePreset("labelPreset1", "#0044cc") });
  });
  await page.mouse.dblclick(400, 300);
  await page.keyboard.type("cat");
  await page.mouse.click(100, 100);
  // In full this would take the middle of the label from 400 to 880, past the edge at 800. As the
  // word is much narrower than its label may be, the middle itself has to stay on the page for the
  // word to be within reach.
  await drag(page, [400, 300], [480, 0]);
  const [word] = await center();
  expect(word).toBeLessThan(800);
  await page.evaluate(() => window.editor.scene.editing.deleteActiveObject());

  // A detail of a huge picture fills the page.
  await openWith(page, "square");
  await page.evaluate(() => {
    const { selection, editing } = window.editor.scene;
    const picture = selection.getActiveObject()!;
    // At 0.5859 pixels a unit, the middle lies at 400 - 3300 * 0.5859, which is about -1533
    // pixels. That is far outside, yet at 80 times its size the square still covers the page, so
    // `changed` must not draw it back. The bound of -1400 leaves room for rounding.
    picture.set({ scaleX: 80, scaleY: 80, left: -3300, top: -3300 });
    editing.changed(picture);
  });
  const [detail] = await center();
  expect(detail).toBeLessThan(-1400);
  await page.evaluate(() => window.editor.scene.editing.deleteActiveObject());

  // What hangs over the edge stays as it was put, also a line of which less than half is left, and keys take nothing further.
  await openWith(page, "line");
  await page.evaluate(() => {
    const line = window.editor.scene.selection.getActiveObject()!;
    line.rotate(30);
    line.scale(4);
  });
  await drag(page, [400, 300], [470, 0]);
  expect(await center()).toEqual([870, 300]);
  await page.evaluate(() => window.editor.scene.editing.deleteActiveObject());
  await openWith(page, "square");
  await page.evaluate(() => window.editor.scene.selection.getActiveObject()!.scale(4));
  await drag(page, [400, 300], [470, 0]);
  expect(await center()).toEqual([870, 300]);
  // Two thousand units would be about 1170 pixels and take the square out of sight. It may go on
  // from 870, but has to stop before 1000.
  await page.evaluate(() => window.editor.scene.editing.nudgeActiveObject("right", 2000));
  const [x] = await center();
  expect(x).toBeGreaterThan(870);
  expect(x).toBeLessThan(1000);
});

test("a locked object stays as it is, and says how to change that", async ({ shared }) => {
  const page = await shared.open("canvas/editor.tsx");
  await openWith(page, "heart");
  // Noted before the lock is set, so the comparisons below also show that locking by itself
  // changes neither place nor size.
  const before = await activeObject(page);
  await page.evaluate(() => {
    const { ObjectLocking, editor } = window;
    const object = editor.scene.selection.getActiveObject()!;
    ObjectLocking.setLockStatusForObject(object, "locked");
    editor.scene.editing.changed(object);
    editor.scene.onLockStatusChanged("locked");
  });
  expect(await message(page)).toBe("Locked");
  await page.evaluate(() => window.editor.scene.selection.clearStatusMessage());

  // A movement of 10 pixels is taken for an unsteady press and brings no message, one of 100 for
  // an attempt to move. The object stays put both times. The message is cleared afterwards so that
  // the one from the arrow key can't be mistaken for this one.
  await drag(page, [400, 300], [10, 0]);
  expect([await message(page), await activeObject(page)]).toEqual([undefined, before]);
  await drag(page, [400, 300], [100, 0]);
  expect([await message(page), await activeObject(page)]).toEqual(["Unlock to move", before]);
  await page.evaluate(() => window.editor.scene.selection.clearStatusMessage());
  await page.evaluate(() => window.editor.scene.editing.nudgeActiveObject("left"));
  expect([await message(page), await activeObject(page)]).toEqual(["Unlock to move", before]);

  // The lock comes back with the page.
  const isLocked = await page.evaluate(async () => {
    const { editor } = window;
    editor.scene.page.flushThrottledChanges();
    const record = editor.page.objects.at(-1)!;
    // The clone makes sure that the page is built from plain data and shares nothing with the one
    // in use. Saved is only the status, with lockMovementX false, and opening the page has to
    // derive the lock on movement from it. That is why the two values differ in the expected list.
    await editor.open(structuredClone(editor.page));
    const object = editor.scene.canvas.getObjects().at(-1)!;
    return [record.lockMovementX, record.kivoraLockStatus, object.lockMovementX, object.kivoraLockStatus];
  });
  expect(isLocked).toEqual([false, "locked", true, "locked"]);
});

test("taking from an endless source leaves it where it was", async ({ shared }) => {
  const page = await shared.open("canvas/editor.tsx");
  await openWith(page, "square");
  // Left edges would say nothing here: `left` is the middle of the square, in units from the
  // middle of the page. The filter keeps objects that came from a shape, and the flag tells the
  // source from what was taken.
  const places = () =>
    page.evaluate(() =>
      window.editor.scene.canvas
        .getObjects()
        .filter(({ kivoraShapeId }) => kivoraShapeId)
        .map(({ left, infiniteClone }) => [Math.round(left), infiniteClone]),
    );
  await page.evaluate(() => {
    const { editor, ObjectLocking } = window;
    const object = editor.scene.selection.getActiveObject()!;
    object.infiniteClone = true;
    object.scale(7 / 9);
    ObjectLocking.setLockStatusForObject(object, "move_only");
  });
  // Eight pixels are too few to take anything, so there is still one object. The next drag is 117
  // pixels, and 117 / 0.5859 rounds to 200 units, where the copy has to be while the source
  // remains at 0. The copy is waited for, as it need not be there at once.
  await drag(page, [400, 300], [8, 0]);
  expect(await places()).toEqual([[0, true]]);
  await drag(page, [400, 300], [117, 0]);
  await expect.poll(places).toEqual([
    [0, true],
    [200, false],
  ]);

  await page.evaluate(async () => {
    const { editor } = window;
    editor.scene.page.flushThrottledChanges();
    // Opened again from its own data, the page has to keep both the places and the flag, or the
    // copy would turn into a source or the source into a plain square.
    await editor.open(structuredClone(editor.page));
  });
  expect(await places()).toEqual([
    [0, true],
    [200, false],
  ]);

  // Off the page somebody is rid of what they have taken too much.
  await drag(page, [517, 300], [469, 0]);
  expect(await places()).toEqual([
    [0, true],
    [1000, false],
  ]);

  // But one of another colour couldn't be had again.
  await page.evaluate(() => {
    const { editor, shapeUtils } = window;
    const taken = editor.scene.canvas.getObjects().at(-1)!;
    // Puts the copy back to 200 units, which is pixel 517 again, so the same drag can be repeated.
    // Only the colour differs now, and with it the copy stops short of 800.
    taken.set({ left: 200 });
    shapeUtils.applyStylePropsToShape({ fill: "#cc0000" }, taken);
  });
  await drag(page, [517, 300], [469, 0]);
  expect((await places()).at(-1)![0]).toBeLessThan(800);
});

test("what hangs over the edge of the page is cut off, in what is saved too", async ({ shared }) => {
  const page = await shared.open("canvas/editor.tsx");
  await openWith(page, "rounded-rect");
  // Sizes of the rectangles in the clip path of the saved object, not of the one on the canvas.
  // Undefined means that it has none, which is what an object wholly on the page has to give.
  const clips = () =>
    page.evaluate(() => {
      window.editor.scene.page.flushThrottledChanges();
      const { clipPath } = window.editor.page.objects.at(-1)!;
      return clipPath?.objects?.map(({ width, height }) => [Math.round(width!), Math.round(height!)]);
    });
  expect(await clips()).toBeUndefined();
  await drag(page, [400, 300], [-400, 0]);
  // The full width of the view in units: 800 / 0.5859 is 1365. An object over the left edge only
  // is clipped to that width, with a height of 20000 that cuts nothing. Once it hangs over the top
  // as well, the height becomes that of the view, 1024.
  const viewWidth = Math.round(800 / (600 / 1024));
  expect(await clips()).toEqual([[viewWidth, 20000]]);
  await drag(page, [30, 300], [0, -300]);
  expect(await clips()).toEqual([[viewWidth, 1024]]);
  await drag(page, [30, 30], [300, 300]);
  expect(await clips()).toBeUndefined();
});

test("a label is typed into, kept or forgotten", async ({ shared }) => {
  const page = await shared.open("canvas/editor.tsx");
  await page.evaluate(() =>
    window.editor.set({ drawingMode: "select", pen: { mode: "select", color: "#000000", size: null } }),
  );
  // Objects without a text drop out, but an empty text would stay as an empty string. An empty
  // list therefore shows that no label was saved, not just that its words are gone.
  const texts = () =>
    page.evaluate(() => {
      window.editor.scene.page.flushThrottledChanges();
      return window.editor.scene.page.serializeJSONOnly().objects.flatMap(({ text }) => text ?? []);
    });
  const isEditing = () => page.evaluate(() => window.editor.scene.selection.activeLabelIsEditing());

  // Added and left empty.
  await page.mouse.dblclick(400, 300);
  expect(await isEditing()).toBe(true);
  await page.mouse.click(100, 100);
  expect(await texts()).toEqual([]);

  // Emptied again.
  await page.mouse.dblclick(400, 300);
  await page.keyboard.type("Soil");
  await page.keyboard.press("Control+a");
  await page.keyboard.press("Backspace");
  await page.evaluate(() => window.editor.scene.selection.exitEditingModeOnActiveLabel());
  expect(await texts()).toEqual([]);

  // Moved while it is still empty, then typed into.
  await page.mouse.dblclick(400, 300);
  // An empty label must survive being dragged and go on taking keys. Its 100 pixels are 171 units
  // from the middle, which is checked below, once the typing has ended.
  await drag(page, [400, 300], [100, 0]);
  await page.keyboard.type("Roots");
  expect(await isEditing()).toBe(true);
  await page.mouse.click(100, 100);
  expect(await texts()).toEqual(["Roots"]);
  const { left, width } = (await activeObject(page))!;
  expect(Math.round(left)).toBe(Math.round(100 / (600 / 1024)));

  // One click selects, the next one edits; a side changes the width and never the letters.
  await page.mouse.click(100, 100);
  await page.mouse.click(500, 300);
  expect(await isEditing()).toBe(false);
  await dragHandle(page, "mr", [60, 0]);
  const wider = (await activeObject(page))!;
  // Wider letters would show as a scaleX that differs from scaleY. Equal scales with a larger
  // width mean that only the room for the words has grown.
  expect([wider.width > width, wider.scaleX]).toEqual([true, wider.scaleY]);
  await page.mouse.click(500, 300);
  await page.keyboard.type("!");
  await page.keyboard.press("Escape");
  expect(await page.evaluate(() => window.editor.scene.selection.shouldActionButtonsShow)).toBe(true);
  // Nothing is flushed between the typing and the new page, so inserting it has to save the last
  // letter by itself. Undo then takes back the new page only and leaves "Roots!" complete.
  await page.evaluate(() => window.editor.change((state) => state.insertBlankPage()));
  await page.evaluate(() => window.editor.change((state) => state.undo()));
  expect(await texts()).toEqual(["Roots!"]);
});

test("a text that gets wider keeps its first line where it is", async ({ shared }) => {
  const page = await shared.open("canvas/editor.tsx");
  // Each drag follows the direction in which the handle points once the label is turned. At 90
  // degrees the right side faces down, so it goes 0, 150, and at 45 the left side faces up and
  // left, so it goes -110, -110.
  const cases: [handle: string, by: Point, angle: number, textAlign: string][] = [
    ["mr", [150, 0], 0, "left"],
    ["ml", [-150, 0], 0, "center"],
    ["mr", [0, 150], 90, "left"],
    ["ml", [-110, -110], 45, "right"],
  ];
  for (const [name, by, angle, textAlign] of cases) {
    await page.evaluate(
      (look) => {
        const { editor } = window;
        editor.set({ drawingMode: "select", pen: { mode: "select", color: "#000000", size: null } });
        editor.scene.selection.deselectActiveObjects();
        const label = editor.scene.adding.addLabel({ x: 400, y: 300 });
        label.set({ text: "Roots drink the water that a bean needs", fontSize: 24, width: 200, ...look });
        label.exitEditing();
      },
      { angle, textAlign },
    );
    // Measures the upper corner opposite to the dragged side, in the label's own turned frame: the
    // left one for "mr" and the right one for "ml". With fewer lines the label loses height, and
    // unless its position is corrected for the turn, this corner would wander.
    const measure = () =>
      page.evaluate((isRight) => {
        const label = window.editor.scene.selection.getActiveLabel()!;
        const { x, y } = label.getPositionByOrigin(isRight ? "left" : "right", "top");
        return { start: [Math.round(x), Math.round(y)], lines: label.textLines.length };
      }, name === "mr");
    const before = await measure();
    await dragHandle(page, name, by);
    const after = await measure();
    expect({ name, start: after.start }).toEqual({ name, start: before.start });
    expect(after.lines).toBeLessThan(before.lines);
  }
});

test("a text that gets narrower moves up before its last lines go behind the pens", async ({ shared }) => {
  const page = await shared.open("canvas/editor.tsx");
  await page.evaluate(() => {
    const { editor } = window;
    // Leaves the upper 500 of 600 pixels free. The label starts at 440, where a few more lines are
    // enough to reach the end of that room.
    const freeCanvasDimensions = { x: 0, y: 0, width: 800, height: 500 };
    const pen = { mode: "select", color: "#000000", size: null } as const;
    editor.set({ drawingMode: "select", pen, freeCanvasDimensions });
    const label = editor.scene.adding.addLabel({ x: 400, y: 440 });
    label.set({ text: "Roots drink the water that a bean needs", fontSize: 24, width: 400 });
    label.exitEditing();
  });
  const measureEnd = () =>
    page.evaluate(() => {
      const { selection, view } = window.editor.scene;
      const { top, height } = selection.getActiveLabel()!.getBoundingRect();
      // The second number is how far the end of the label lies below the room for text, in pixels.
      // After narrowing it has to be 0 with a smaller top: the label has moved up just as far as
      // needed and no further.
      return [Math.round(top), Math.round((top + height - view.roomForText.br.y) * view.scale)];
    });
  const [start] = await measureEnd();
  await dragHandle(page, "mr", [-140, 0]);
  const [top, beyond] = await measureEnd();
  expect([top! < start!, beyond]).toEqual([true, 0]);
});

test("a long text stays on the page, and its label goes back to its place with the words", async ({
  shared,
}) => {
  const page = await shared.open("canvas/editor.tsx");
  await page.evaluate(() =>
    window.editor.set({ drawingMode: "select", pen: { mode: "select", color: "#000000", size: null } }),
  );
  const place = () =>
    page.evaluate(() => {
      const { canvas } = window.editor.scene;
      const { left, top, width, height } = canvas.getObjects().at(-1)!.getBoundingRect();
      const { tl, br } = canvas.vptCoords;
      // The largest overhang of the four sides, negative while the label is well inside. Less than
      // one unit counts as whole, to allow for rounding.
      const beyond = Math.max(tl.x - left, tl.y - top, left + width - br.x, top + height - br.y);
      return { isWhole: beyond < 1, sides: [left, top, width, height].map(Math.round) };
    });
  const write = async (text: string) => {
    await page.keyboard.press("ControlOrMeta+a");
    await page.keyboard.insertText(text);
    return place();
  };
  // Only 10 pixels above the end of the page, so even one word hangs over it. That is the label's
  // own place, `own`, to which it has to return whenever the words are short again.
  const atEdge: Point = [400, 590];
  await page.mouse.dblclick(...atEdge);
  const own = await write("Roots");
  expect(own.isWhole).toBe(false);
  for (const count of [5, 30, 170]) expect((await write("water ".repeat(count))).isWhole).toBe(true);
  // A list stays in the middle.
  const [left, , width] = (await write("water\n".repeat(20))).sides;
  // The left edge plus half the width is the middle of the label, and 0 is the middle of the page.
  // Twenty lines may push the label up but not sideways.
  expect(Math.abs(left + width / 2)).toBeLessThan(2);
  expect(await write("Stems")).toEqual(own);
  // One that is higher than its words may be as high with more of them.
  await page.evaluate(() => window.editor.scene.selection.getActiveLabel()!.set({ minHeight: 300 }));
  const high = await write("Roots");
  // Both one and three short lines fit into the minimum height of 300, so both have to give the
  // same box. In between, a long text drives the label away each time, so that it must find its
  // way back rather than just stay.
  for (const fewer of ["Stems", "Stems\nRoots\nSeeds"]) {
    expect((await write("water ".repeat(12))).isWhole).toBe(true);
    expect(await write(fewer)).toEqual(high);
  }
  await page.evaluate(() => window.editor.scene.selection.getActiveLabel()!.set({ minHeight: 0 }));
  expect(await write("Stems")).toEqual(own);

  // What somebody has put there is theirs, until it needs another line.
  await page.mouse.click(100, 100);
  // Saves the label and ends the typing, so its place is now one that was kept. Of the two presses
  // that follow on it, the first selects and the second edits.
  await page.evaluate(() => window.editor.scene.page.flushThrottledChanges());
  await page.mouse.click(100, 100);
  await page.mouse.click(...atEdge);
  await page.mouse.click(...atEdge);
  expect(await write("Leaves")).toEqual(own);
  expect((await write("water ".repeat(30))).isWhole).toBe(true);
  await page.evaluate(() => window.editor.change((state) => state.undo()));
  expect(await place()).toEqual(own);

  // A phone that is held sideways may show nothing of the page above its keyboard.
  await page.evaluate(() => {
    // The height is negative and the area ends at 20 - 20 = 0, so no part of the page is left
    // free. The text must then still fit the page itself instead of being laid out in a room
    // without height.
    window.editor.set({ freeCanvasDimensions: { x: 0, y: 20, width: 800, height: -20 } });
    window.editor.scene.adding.addLabel();
  });
  expect((await write("water ".repeat(170))).isWhole).toBe(true);
  // Chinese has no spaces.
  expect((await write("青蛙在水里".repeat(20))).isWhole).toBe(true);
});

test("a long text covers neither its title nor what stands beside it", async ({ shared }) => {
  const page = await shared.open("canvas/editor.tsx");
  await page.evaluate(() =>
    window.editor.set({ drawingMode: "select", pen: { mode: "select", color: "#000000", size: null } }),
  );
  const write = async (text: string, x: number, y: number) => {
    await page.evaluate((point) => window.editor.scene.adding.addLabel(point), { x, y });
    await page.keyboard.insertText(text);
  };
  await write("Plants", 200, 220);
  await write("Leaves", 510, 400);
  await write("", 200, 300);
  // As the label of a response frame, which is placed by its middle.
  await page.evaluate(() => {
    const label = window.editor.scene.selection.getActiveLabel()!;
    const { x, y } = label.getCenterPoint();
    // Changes the point by which the label is placed, not where it is: the middle is read first
    // and then given as its position. Growing now spreads up and down alike, unless the placing
    // takes the origin into account.
    label.set({ originY: "center", left: x, top: y });
  });
  // Thirty lines come in three goes, because the room is looked for again at each input and must
  // still be respected when the label has already moved.
  for (const count of [20, 5, 5]) await page.keyboard.insertText("water water\n".repeat(count));
  const covers = await page.evaluate(() => {
    const [title, other, text] = window.editor.scene.canvas.getObjects("textbox");
    return [title, other].map((label) => text!.intersectsWithObject(label!));
  });
  expect(covers).toEqual([false, false]);
});

test("an answer at the end of the page spares its question, as long as it can be read", async ({
  shared,
}) => {
  const page = await shared.open("canvas/editor.tsx");
  /** Pixels by which it covers the question and leaves the page, and those of its letters. */
  const answer = (questionY: number, words: number, minHeight = 0) =>
    page.evaluate(
      ([y, text, height]) => {
        const { adding, canvas, selection, view } = window.editor.scene;
        const question = adding.addLabel({ x: 400, y }).set({ text: "Roots?" });
        // They touch.
        const label = adding.addLabel({ x: 400, y: y + 60 }).set({ minHeight: height });
        label.hiddenTextarea!.value = text;
        // Fabric takes typed text from its hidden textarea on an input event. Setting the value
        // and sending the event puts in the whole text at once, as a single input.
        label.hiddenTextarea!.dispatchEvent(new InputEvent("input"));
        const end = question.top + question.getScaledHeight();
        const box = label.getBoundingRect();
        // Positive when the answer begins above the end of the question, 0 when they just touch.
        // All three results are turned into pixels, as what matters is how it looks on the screen.
        const covered = (end - box.top) * view.scale;
        const beyond = (view.viewport.getVirtualDimensions().left - box.left) * view.scale;
        const letters = label.fontSize * label.scaleY * view.scale;
        selection.deselectActiveObjects();
        canvas.remove(question, label);
        return { covered, beyond, letters };
      },
      [questionY, "water ".repeat(words), minHeight] as const,
    );
  const long = await answer(440, 60);
  expect(long.covered).toBeLessThan(10);
  // On a phone a wider page would be shown smaller.
  expect(long.beyond).toBeLessThan(1);
  // Between the question and the end there is no room for a line.
  expect((await answer(540, 12)).letters).toBeGreaterThan(20);
  // As in a response frame that ends below the tools.
  expect((await answer(440, 8, 200)).letters).toBeGreaterThan(30);
});

test("a locked label says how it can be edited when it is pressed once more", async ({ shared }) => {
  const page = await shared.open("canvas/editor.tsx");
  await page.evaluate(() => {
    const { editor, ObjectLocking } = window;
    editor.set({ drawingMode: "select", pen: { mode: "select", color: "#000000", size: null } });
    const label = editor.scene.adding.addAudioTextLabel(null, { x: 400, y: 300 });
    ObjectLocking.setLockStatusForObject(label, "locked");
    editor.scene.selection.deselectActiveObjects();
  });
  // The first press only selects the label and must stay silent. A message is due at the second,
  // which on an unlocked label would begin the editing.
  await page.mouse.click(400, 300);
  expect(await message(page)).toBeUndefined();
  // Not so fast that it would be a double click.
  await pass(page, 600);
  await page.mouse.click(400, 300);
  expect(await message(page)).toBe("Unlock to edit");
});

test("a host can type the text of a label in its own field", async ({ shared }) => {
  const page = await shared.open("canvas/editor.tsx");
  const result = await page.evaluate(async () => {
    const { editor } = window;
    // Replies of the host in the order of the labels. The second is the word by which it reports
    // an empty label, and it must not end up as text on the page: only "Roots" is saved.
    const answers = ["Roots", "kivora_emptyLabel"];
    const seen: string[] = [];
    editor.set({
      drawingMode: "select",
      editTextLabel: async ({ textAlign, fontSize }) => {
        seen.push(`${textAlign} ${Math.round(fontSize)}`);
        return answers.shift()!;
      },
    });
    for (const y of [200, 400]) {
      editor.scene.adding.addLabel({ x: 400, y });
      // Lets the reply to one label come in before the next label is added.
      await new Promise((resolve) => setTimeout(resolve));
    }
    editor.scene.page.flushThrottledChanges();
    return [seen, editor.page.objects.flatMap(({ text }) => text ?? [])];
  });
  expect(result).toEqual([["center 40", "center 40"], ["Roots"]]);
});

test("colours that are tried on a label one after the other are one change, without its words", async ({
  shared,
}) => {
  const page = await shared.open("canvas/editor.tsx");
  const changes = await page.evaluate(() => {
    const { editor, StylePreset } = window;
    const { adding, editing, page: shown } = editor.scene;
    adding.addLabel({ x: 400, y: 300 });
    shown.flushThrottledChanges();
    document.execCommand("insertText", false, "Roots");
    // The first flush has already reported the adding, so that call isn't counted. What follows
    // should come to two reports: one for the typed word and one for the three colours together.
    // Restyling has to close the typing first, or undoing a colour would take the word along.
    const before = editor.calls.length;
    for (const color of ["#110000", "#220000", "#330000"])
      editing.restyleLabel(new StylePreset("labelPreset1", color));
    shown.flushThrottledChanges();
    return editor.calls.slice(before).filter(([name]) => name === "onFabricDataChanged").length;
  });
  expect(changes).toBe(2);
});

test("Arabic is written from the right, and the cursor follows it", async ({ shared }) => {
  const page = await shared.open("canvas/editor.tsx");
  const lines = await page.evaluate(() => {
    const label = window.editor.scene.adding.addAudioTextLabel(null, { x: 400, y: 300 });
    const text = "كم عمرك؟";
    return (["left", "center", "right"] as const).map((textAlign) => {
      label.set({ text, textAlign, width: 300 });
      const [start, end] = [0, text.length].map((index) => {
        const { left, leftOffset } = label._getCursorBoundaries(index, true);
        return left + leftOffset;
      });
      // Room left in the line, with 20 units kept free on either side. If the words took 100 of
      // 300, 160 would be spare, and the line would end 160, 80 or 0 units short of the right
      // side, depending on the alignment.
      const spare = label.width - label.getLineWidth(0) - 40;
      const beside = { left: spare, center: spare / 2, right: 0 }[textAlign];
      // Cursor positions count from the middle of the label. The first number is 0 if the cursor
      // before the first letter stands at the right end of the line: with words of 100 that is
      // -30, 50 or 130. The second is 0 if the cursor after the last letter is a full line width
      // further left.
      return [label.width / 2 - 20 - beside - start, start - end - label.getLineWidth(0)].map(Math.round);
    });
  });
  // Rounding can give -0, which toEqual doesn't take for 0, hence the absolute values.
  expect(lines.flat().map(Math.abs)).toEqual([0, 0, 0, 0, 0, 0]);
});

test("two fingers scale and turn the selected object", async ({ shared }) => {
  const page = await shared.open("canvas/editor.tsx", { hasTouch: true });
  await openWith(page, "heart");
  const devTools = await page.context().newCDPSession(page);
  const touch = (type: "touchStart" | "touchMove" | "touchEnd", ...fingers: Point[]) =>
    devTools.send("Input.dispatchTouchEvent", {
      type,
      touchPoints: fingers.map(([x, y], id) => ({ x, y, id })),
    });
  await touch("touchStart", [380, 300]);
  await touch("touchStart", [380, 300], [420, 300]);
  // The fingers go from 40 to 80 pixels apart, which doubles the scale. Then they keep that
  // distance while the line between them turns from level to upright, which is a quarter turn
  // clockwise.
  await touch("touchMove", [360, 300], [440, 300]);
  await touch("touchMove", [400, 260], [400, 340]);
  await touch("touchEnd", [400, 260], [400, 340]);
  const { scaleX, angle } = (await activeObject(page))!;
  expect([scaleX, angle]).toEqual([2, 90]);
  // No flush is made here: the gesture itself has to lead to a saved change, which is waited for.
  await expect.poll(() => page.evaluate(() => window.editor.page.objects.at(-1)?.scaleX)).toBeCloseTo(2, 1);
});

test("what the wheel has enlarged is saved when the page is left at once", async ({ shared }) => {
  const page = await shared.open("canvas/editor.tsx");
  await openWith(page, "heart");
  await page.mouse.move(400, 300);
  await page.keyboard.down("Control");
  await page.mouse.wheel(0, -100);
  await page.keyboard.up("Control");
  await expect.poll(async () => (await activeObject(page))!.scaleX).toBeGreaterThan(1);
  const scales = await page.evaluate(async () => {
    const { editor } = window;
    const { scaleX } = editor.scene.selection.getActiveObject()!;
    // The blank page goes in front, so the one with the heart becomes the second, at index 1. Its
    // saved scale must equal the one that was on the canvas a moment before, although nothing was
    // flushed.
    await editor.change((state) => state.insertBlankPage(0));
    return [editor.state.currentFabricData(editor.state.pageIdList[1]).objects.at(-1)!.scaleX, scaleX];
  });
  expect(scales[0]).toBeCloseTo(scales[1] as number);
});

test("labels dragged onto a question answer it, and go when it goes", async ({ shared }) => {
  const page = await shared.open("canvas/editor.tsx");
  const [zone, leaf] = await page.evaluate(() => {
    const { editor, KivoraQuestionDropZone } = window;
    editor.set({ drawingMode: "select", pen: { mode: "select", color: "#000000", size: null } });
    const question: Question = {
      questionId: "q1",
      questionText: "Which parts of a plant are green?",
      questionType: "select",
      presentationMode: "canvas_drag_and_drop",
      responseOptions: ["The leaf", "The root"],
      responseProperties: { allowMultipleResponses: true, showCorrectResponse: true },
    };
    editor.scene.adding.addDragAndDropQuestion(question);
    editor.scene.selection.deselectActiveObjects();
    const objects = editor.scene.canvas.getObjects();
    const target = objects.find((object) => object instanceof KivoraQuestionDropZone)!;
    target._questions.setQuestion(question);
    // The first object that belongs to the question as a response, here the one for "The leaf".
    // Its middle and that of the zone are turned into pixels so the mouse can drag one onto the
    // other.
    const option = objects.find((object) => object.responseForQuestionId)!;
    return [target, option].map((object) => {
      const { x, y } = object.getCenterPoint().transform(editor.scene.canvas.viewportTransform);
      return [x, y] as [number, number];
    });
  });
  const answer = () =>
    page.evaluate(() => {
      const { scene } = window.editor;
      const objects = scene.canvas.getObjects();
      const target = objects.find((object) => object instanceof window.KivoraQuestionDropZone);
      // Words that invite to drop something would show through the answer.
      const words = (target?._getObjects().at(-1) as Textbox | undefined)?.text;
      return [objects.length, target?._questions.getResponse("q1")?.response, words];
    });
  // Dropping the label on the zone must record its answer and empty the words of the zone.
  // Dragging it back by the same distance must undo both. The count stays at 5, so the label is
  // neither copied nor swallowed.
  await drag(page, leaf, [zone[0] - leaf[0], zone[1] - leaf[1]]);
  expect(await answer()).toEqual([5, ["The leaf"], ""]);
  await drag(page, zone, [leaf[0] - zone[0], leaf[1] - zone[1]]);
  expect(await answer()).toEqual([5, [], "Drop Here"]);

  await page.mouse.click(zone[0], zone[1] - 40);
  await page.evaluate(() => window.editor.scene.editing.deleteActiveObject());
  // Of the five objects one remains: the labels for the answers go with the zone. With no zone
  // left, response and words are undefined.
  expect(await answer()).toEqual([1, undefined, undefined]);
});

test("a long question stays on the page with all its answers, at every size", async ({ shared }) => {
  const page = await shared.open("canvas/editor.tsx");
  const hanging = await page.evaluate(async () => {
    const { editor } = window;
    const found: string[] = [];
    for (const [width, height] of [
      [375, 520],
      [568, 200],
      [800, 600],
    ]) {
      // Closed before the new dimensions are set, so that each size starts with a page opened for
      // it and not with one that was laid out for the size before.
      editor.close();
      editor.set({ dimensions: { width, height } });
      await editor.open({ objects: [] });
      editor.scene.adding.addDragAndDropQuestion({
        questionId: "q1",
        questionText:
          "Which of these do plants need to make their own food when the sun is shining on their leaves?",
        questionType: "select",
        presentationMode: "canvas_drag_and_drop",
        responseOptions: ["Light", "Water", "Air"].map(
          (thing) => `${thing}, which comes to them from outside`,
        ),
        responseProperties: { allowMultipleResponses: true, showCorrectResponse: true },
      });
      const { canvas } = editor.scene;
      for (const object of canvas.getObjects()) {
        const { left, top, width: w, height: h } = object.getBoundingRect();
        const { tl, br } = canvas.vptCoords;
        // All four sides have to be within the view, with one unit of tolerance. Every object is
        // checked by itself, and those that hang over are listed with the size, so one run shows
        // all that fail.
        const isInside = left > tl.x - 1 && top > tl.y - 1 && left + w < br.x + 1 && top + h < br.y + 1;
        if (!isInside) found.push(`${width}x${height}: ${object.type}`);
      }
    }
    return found;
  });
  expect(hanging).toEqual([]);
});

test("a double click above a text begins another, and a slow second press turns it", async ({ shared }) => {
  const page = await shared.open("canvas/editor.tsx");
  await openWith(page, "heart");
  await page.evaluate(() => window.editor.scene.adding.addLabel({ x: 400, y: 300 }));
  await page.keyboard.type("Bean");
  const [x, y] = await handle(page, "mtr");
  await clickTwiceAt(page, { x, y });
  await page.keyboard.type("Soil");
  // The new label is the selected one now, so this is its own handle. The place is read once and
  // pressed twice, with a pause long enough to keep the presses from being a double click.
  // Together they turn "Soil" by -90 and leave "Bean" alone.
  const place = await handle(page, "mtr");
  for (let press = 0; press < 2; press++) {
    await page.mouse.click(...place);
    await pass(page, 500);
  }
  const labels = await page.evaluate(() =>
    window.editor.scene.canvas.getObjects("textbox").map((label) => [(label as Textbox).text, label.angle]),
  );
  expect(labels).toEqual([
    ["Bean", 0],
    ["Soil", -90],
  ]);
});

test("taps that follow each other too fast mean one", async ({ shared }) => {
  const page = await shared.open("canvas/editor.tsx", { hasTouch: true });
  const texts = () =>
    page.evaluate(() =>
      window.editor.scene.canvas.getObjects("textbox").map((label) => (label as Textbox).text),
    );
  await openWith(page, "heart");
  await page.evaluate(() => window.editor.scene.adding.addLabel({ x: 200, y: 150 }));
  await page.keyboard.type("Bean");
  // The first ends the typing, and the second asks for no new label.
  await tapFast(page, 600, 500);
  expect(await texts()).toEqual(["Bean"]);

  await page.evaluate(() => {
    const frame = new window.KivoraShortcut({ toolTypes: ["camera"] });
    window.editor.scene.adding.addShape(frame, { x: 400, y: 300 });
  });
  // Three quick taps on the camera frame must start the tool once. The texts are compared again
  // because the taps must not begin a label there either.
  await tapFast(page, 400, 300, 3);
  const photos = await page.evaluate(
    () => window.editor.calls.filter(([name]) => name === "onStartTool").length,
  );
  expect([photos, await texts()]).toEqual([1, ["Bean"]]);
});

test("quick taps on a finished text add to it, and mark a word only in one that was typed into before", async ({
  shared,
}) => {
  const page = await shared.open("canvas/editor.tsx", { hasTouch: true });
  await page.evaluate(() => {
    window.editor.set({ drawingMode: "select", pen: { mode: "select", color: "#000000", size: null } });
  });
  let start = Date.now() / 1000;
  // Times are in seconds, and each call begins 2 seconds after the last one, however fast the test
  // runs. Taps of separate calls therefore don't run together into one series, while those within
  // a call do.
  const tap = (x: number, y: number, times: number) => tapFast(page, x, y, times, (start += 2));
  const isCursorShown = () =>
    page.evaluate(() => {
      const { contextTop, width, height } = window.editor.scene.canvas;
      // The upper canvas holds the cursor and the marking of letters, so a single byte other than
      // 0 means that the label is ready for keys.
      return contextTop.getImageData(0, 0, width, height).data.some(Boolean);
    });
  // Each text tells what the press did to "green" before "ish" was typed. "ish" alone means the
  // word was marked and replaced, "greenish" that the cursor was at the end, "greishen" that it
  // stood after the third letter, and "greish" that the last two letters were marked. The number
  // says how many taps beside the label come first: with 0 it is still being typed into, after 1
  // it is selected, after 2 it isn't.
  const cases: [press: (y: number) => Promise<void>, tapsBeside: number, text: string][] = [
    [(y) => clickTwiceAt(page, { x: 400, y }), 1, "ish"],
    [(y) => tap(400, y, 2), 0, "ish"],
    // The first tap beside it leaves it selected.
    [(y) => tap(400, y, 2), 1, "greenish"],
    [(y) => tap(400, y, 4), 1, "greenish"],
    // A slow one sets the cursor, to correct a letter.
    [(y) => tap(400, y, 1).then(() => tap(403, y, 1)), 1, "greishen"],
    // A finger that drags over letters marks them.
    [(y) => tap(400, y, 1).then(() => tapFast(page, 400, y, 1, start + 0.2, 100)), 1, "greish"],
    [(y) => tap(400, y, 2), 2, "greenish"],
    [(y) => tap(400, y, 3), 2, "greenish"],
  ];
  for (const [index, [press, tapsBeside]] of cases.entries()) {
    // Gives each case a row of its own, from 50 to 540 pixels, so that no press meets a label of
    // an earlier case.
    const y = 50 + 70 * index;
    await page.evaluate((top) => {
      const { selection, adding } = window.editor.scene;
      selection.deselectActiveObjects();
      adding.addLabel({ x: 400, y: top });
    }, y);
    await page.keyboard.type("green");
    for (let count = 0; count < tapsBeside; count++) await tap(700, y, 1);
    await press(y);
    // Keys sent before the editing has begun would be lost or go elsewhere, so the cursor is
    // waited for.
    await expect.poll(isCursorShown).toBe(true);
    await page.keyboard.type("ish");
  }
  const texts = await page.evaluate(() =>
    window.editor.scene.canvas.getObjects("textbox").map((label) => (label as Textbox).text),
  );
  expect(texts).toEqual(cases.map(([, , text]) => text));
});
