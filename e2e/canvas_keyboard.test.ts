/*
 * Drives the canvas editor from the keyboard and checks where the focus lands. Each test opens the
 * same workbench page at tablet size, sets up its objects through the editor on window, and then
 * presses keys from outside the page. The route of a key is gathered by walk, which asks focus
 * after every press, so a whole path can be compared with one list. A walk reads at once; what
 * comes a moment after a key is polled or waited for instead.
 */
import type { Page } from "playwright-core";
import { expect, test } from "./shared_pages";
import type { EditorWorkbench } from "./workbench/canvas/editor";
import type { QuestionsWorkbench } from "./workbench/canvas/questions";

declare const window: Window & EditorWorkbench & QuestionsWorkbench;

const TABLET = { viewport: { width: 1024, height: 768 } };

/** What has the focus: the words that a screen reader says of an object, or the id of a button. */
const focus = (page: Page) =>
  page.evaluate(() => {
    // An object that is spoken of wins over the element with the DOM focus. The button's id is
    // used only when the spoken element is missing: if it is there but empty, the result is an
    // empty string.
    const spoken = document.querySelector("[data-testid=':canvas-focused-object']")?.textContent;
    return spoken?.trim() ?? (document.activeElement as HTMLElement).dataset.testid;
  });

async function walk(page: Page, key: string, steps: number): Promise<(string | undefined)[]> {
  const reached = [];
  for (let step = 0; step < steps; step++) {
    // Press and reading alternate, since the next press overwrites what this one reached. The
    // place where the walk started isn't in the list, so four presses give four entries.
    await page.keyboard.press(key);
    reached.push(await focus(page));
  }
  return reached;
}

test("the keyboard alone reaches, selects and changes what is on a page", async ({ shared }) => {
  const page = await shared.open("canvas/objects.tsx", TABLET);
  await page.evaluate(async () => {
    const { editor, KivoraShortcut } = window;
    const add = (x: number, y: number, properties: object) => {
      const frame = new KivoraShortcut({ toolTypes: ["text"], width: 220, height: 100 });
      Object.assign(frame, properties);
      editor.scene.adding.addShape(frame, { x, y });
    };
    // Added out of reading order, so that following the order of adding would fail. Second has its
    // middle at y 180 and First at 200; with a height of 100 they overlap and count as one row.
    add(700, 180, { customInstructions: "Second" });
    add(300, 200, { customInstructions: "First", audioSrc: "blob:voice" });
    add(500, 500, { customInstructions: "Hidden", kivoraIsAccessible: false });
    add(300, 500, { customInstructions: "Third", kivoraLockStatus: "locked" });
    // Brings editor.page up to date before it is copied and opened, so the walk runs over objects
    // read back from a saved page.
    editor.scene.page.flushThrottledChanges();
    await editor.open(structuredClone(editor.page));
  });
  const canvas = page.getByTestId(":drawing-canvas");
  await canvas.focus();
  await expect.poll(() => canvas.getAttribute("aria-label")).toBe("Press Tab to navigate canvas");

  // In reading order: those side by side from left to right, though the right one stands higher.
  expect(await walk(page, "Tab", 4)).toEqual(["First", ":audio-action-button", "Second", "Third, locked"]);
  expect(await walk(page, "Shift+Tab", 3)).toEqual(["Second", ":audio-action-button", "First"]);

  await page.keyboard.press("Space");
  await expect.poll(() => focus(page)).toBe("First, selected");
  await page.getByTestId(":context-menu-collapsed").waitFor();
  // Once the frame is selected its menu comes next, where the unselected frame was followed by its
  // audio button.
  expect(await walk(page, "Tab", 1)).toEqual([":context-menu-collapsed"]);
  await page.keyboard.press("Enter");
  await page.keyboard.press("ArrowDown");
  await page.keyboard.press("Enter");
  await expect.poll(() => focus(page)).toBe(":image-bring-to-front");
  // A menu and its submenu are open here. Each Escape closes one level and gives the focus back to
  // the button that had opened it.
  await page.keyboard.press("Escape");
  await expect.poll(() => focus(page)).toBe(":image-order-button");
  await page.keyboard.press("Escape");
  await expect.poll(() => focus(page)).toBe(":context-menu-collapsed");

  // A second time Space does what a click does: the frame starts its tool.
  await page.keyboard.press("Shift+Tab");
  await page.keyboard.press("Space");
  await expect
    .poll(() => page.evaluate(() => window.editor.calls.some(([name]) => name === "onStartTool")))
    .toBe(true);

  // After these keys nothing is selected and the canvas has the focus. The next Tab then reaches
  // Second, where the first walk began with First.
  await page.keyboard.press("Enter");
  await page.keyboard.press("Tab");
  await page.keyboard.press("Enter");
  await page.keyboard.press("End");
  await page.keyboard.press("Enter");
  await expect.poll(() => focus(page)).toBe(":drawing-canvas");
  expect(await page.evaluate(() => window.editor.scene.selection.getActiveObject())).toBeUndefined();

  expect(await walk(page, "Tab", 1)).toEqual(["Second"]);
  await page.keyboard.press("Space");
  // Deleted by code, not by a key: the focus must still go back to the canvas and not vanish with
  // the object.
  await page.evaluate(() => window.editor.scene.editing.deleteActiveObject());
  await expect.poll(() => focus(page)).toBe(":drawing-canvas");
});

test("who opens a label's fonts with the keyboard goes on in them", async ({ shared }) => {
  const page = await shared.open("canvas/objects.tsx", TABLET);
  await page.evaluate(() => {
    const { scene } = window.editor;
    scene.adding.addLabel({ x: 400, y: 250 }).set({ text: "Bean" });
    scene.selection.exitEditingModeOnActiveLabel();
  });
  // The menu of what is selected comes a moment after the canvas.
  await page.getByTestId(":context-menu-collapsed").waitFor();
  // Here walk only presses the keys; its lists are dropped, and the poll below waits for the place
  // where the focus settles.
  await walk(page, "Tab", 1);
  await walk(page, "Enter", 2);
  await expect.poll(() => focus(page)).toBe(":label-newspaper-font");
});

test("Tab leads from a chosen question to its menu before its options", async ({ shared }) => {
  const page = await shared.open("canvas/objects.tsx", TABLET);
  await page.evaluate(() => {
    const { createDefaultQuestion, editor, KivoraQuestionWidget, questionStore } = window;
    const question = createDefaultQuestion({ questionText: "Which?", responseOptions: ["Leaf", "Root"] });
    // The widget is given no more than the question's id, so the question goes into the store
    // first.
    questionStore.setQuestion(question);
    editor.scene.adding.addShape(new KivoraQuestionWidget({ questionId: question.questionId }));
  });
  await page.getByTestId(":context-menu-collapsed").waitFor();
  await page.getByTestId(":drawing-canvas").focus();
  expect(await walk(page, "Tab", 2)).toEqual([":context-menu-collapsed", ":question-option"]);
});

test("a shape is called the same when its post is opened again", async ({ shared }) => {
  const page = await shared.open("canvas/objects.tsx", TABLET);
  await page.evaluate(async () => {
    const { editor, SHAPES, shapeUtils } = window;
    for (const [index, id] of ["arrow", "line", "rounded-rect", "heart"].entries()) {
      const row = SHAPES.find((shape) => shape.id === id)!;
      const { shape } = await shapeUtils.getShapeFromShapeDescriptor(row, editor.inputs.shapeStylePreset!);
      // The shapes stand at y 100, 250, 400 and 550, one below the other, so the reading order is
      // the order of adding.
      editor.scene.adding.addShape(shape, { x: 400, y: 100 + 150 * index });
    }
    editor.scene.page.flushThrottledChanges();
    await editor.open(structuredClone(editor.page));
  });
  await page.getByTestId(":drawing-canvas").focus();
  expect(await walk(page, "Tab", 4)).toEqual(["Arrow", "Line", "Rounded Rectangle", "Heart"]);
});
