/*
 * Checks question cards on a canvas: which presses answer, what a pen does above a card, how
 * questions follow their objects through page changes and undo, and where new cards are put. Each
 * test opens a workbench page and presses at points of its canvas. What is passed to page.evaluate
 * runs in that page and finds the workbench's objects on window, so results come back as plain
 * values such as numbers, strings and lists.
 */
import type { Group } from "fabric";
import type { Page } from "playwright-core";
import { tapFast } from "./fast_presses";
import { expect, test } from "./shared_pages";
import type { AnswersWorkbench } from "./workbench/canvas/answers";
import type { EditorWorkbench } from "./workbench/canvas/editor";
import type { QuestionsWorkbench } from "./workbench/canvas/questions";

/**
 * This gives types alone. Which of the objects exist depends on the workbench that a test opens.
 */
declare const window: Window & AnswersWorkbench & EditorWorkbench & QuestionsWorkbench;

// Where the options of the card stand on the workbench.
const leaf = { x: 300, y: 150 };
const root = { x: 300, y: 260 };

/**
 * No stored response and an empty one both come back as an empty list.
 */
const answer = (page: Page) =>
  page.evaluate(() => window.questionStore.getResponse(window.question.questionId)?.response ?? []);

/**
 * Collects the type of each object that reports a modification from now on. The list is put on
 * window because the listener goes on after this call has returned, and the test reads it later.
 */
const change = (page: Page) =>
  page.evaluate(() => {
    const changes: string[] = [];
    window.canvas.on("object:modified", ({ target }) => changes.push(target.type));
    Object.assign(window, { changes });
  });

test("a question card takes taps, and no drags", async ({ shared }) => {
  const page = await shared.open("canvas/answers.ts");
  await change(page);
  await page.mouse.click(leaf.x, leaf.y);
  expect(await answer(page)).toEqual(["The leaf"]);
  await page.mouse.click(root.x, root.y);
  expect(await answer(page)).toEqual(["The root"]);
  // One event for each of the two answers: choosing the root instead of the leaf counts once, not
  // as a removal and an addition.
  expect(await page.evaluate(() => (window as unknown as { changes: string[] }).changes)).toHaveLength(2);

  await page.mouse.move(leaf.x, leaf.y);
  await page.mouse.down();
  // A press that travels 40 pixels is a drag. It must neither choose the leaf nor move the card,
  // which stays at 460.
  await page.mouse.move(leaf.x + 40, leaf.y + 5, { steps: 4 });
  await page.mouse.up();
  expect(await answer(page)).toEqual(["The root"]);
  expect(await page.evaluate(() => window.widget.left)).toBe(460);

  // Still on the root's option, though 40 pixels beside the first tap. Tapping the chosen option
  // again takes the answer back.
  await page.mouse.click(root.x + 40, root.y + 5);
  expect(await answer(page)).toEqual([]);
});

test("a question card draws nothing beyond its size: the edge of a page would cut its border", async ({
  shared,
}) => {
  const page = await shared.open("canvas/answers.ts");
  const edges = await page.evaluate(() => {
    const { canvas, widget } = window;
    canvas.renderAll();
    const { left, top, width, height } = widget.getBoundingRect();
    // Two strips one pixel thick through the middle of the card, across and down. Each begins one
    // pixel before the card and ends one pixel after it.
    const lines = [
      [left - 1, top + height / 2, width + 2, 1],
      [left + width / 2, top - 1, 1, height + 2],
    ].map(([x, y, w, h]) => canvas.contextContainer.getImageData(x, y, w, h).data);
    // A pixel takes four bytes, so these offsets are the first two and the last two pixels of a
    // strip; three bytes of each leave out the alpha. From outside to inside to outside that must
    // read paper, border, border, paper.
    return lines.map((line) =>
      [0, 4, line.length - 8, line.length - 4].map((start) => line.slice(start, start + 3).join()),
    );
  });
  const [paper, border] = ["255,253,246", "216,221,227"];
  expect(edges).toEqual(Array(2).fill([paper, border, border, paper]));
});

test("with a pen in hand a tap answers and a stroke draws", async ({ shared }) => {
  const page = await shared.open("canvas/answers.ts", { hasTouch: true });
  await page.evaluate(() => (window.canvas.isDrawingMode = true));
  const count = () => page.evaluate(() => window.canvas.getObjects().length);
  const before = await count();
  await page.touchscreen.tap(root.x, root.y);
  // The tap reaches the card and leaves no dot, so the number of objects is unchanged.
  expect([await answer(page), await count()]).toEqual([["The root"], before]);

  await page.mouse.move(leaf.x, leaf.y);
  await page.mouse.down();
  await page.mouse.move(leaf.x + 80, leaf.y, { steps: 4 });
  await page.mouse.up();
  // The stroke begins on the leaf, yet the answer stays and one object, the drawing, is added.
  expect([await answer(page), await count()]).toEqual([["The root"], before + 1]);

  // A circle around an option ends where it began.
  await page.mouse.move(leaf.x, leaf.y);
  await page.mouse.down();
  await page.mouse.move(leaf.x + 80, leaf.y + 20, { steps: 4 });
  await page.mouse.move(leaf.x, leaf.y, { steps: 4 });
  await page.mouse.up();
  // The circle joined the first stroke in the topmost group, which therefore holds 2. Had it been
  // taken for a tap, the answer would be the leaf.
  const strokes = await page.evaluate(() => (window.canvas.getObjects().at(-1) as Group).size());
  expect([await answer(page), strokes]).toEqual([["The root"], 2]);
  // Whoever taps right after a stroke means that. Many fast taps mean one, also where a finger slips between them.
  const start = Date.now() / 1000;
  // The presses come 0.3 seconds apart. The first follows the stroke and leaves the root chosen,
  // the second chooses the leaf, and the other three must not take it back, as separate taps
  // would.
  for (const [press, slip] of [20, 0, 0, 20, 0].entries()) {
    await tapFast(page, leaf.x, leaf.y, 1, start + press * 0.3, slip);
    expect(await answer(page)).toEqual(press ? ["The leaf"] : ["The root"]);
  }
});

test("question objects take their question along when they are removed, not when the page changes", async ({
  shared,
}) => {
  const page = await shared.open("canvas/answers.ts");
  const left = await page.evaluate(async () => {
    const { buildPage, canvas, dropZone, questionStore, savePage, showPage } = window;
    // Gives the number of questions in the store, then the number of objects on the canvas.
    const count = () => [Object.keys(questionStore.getAllQuestions()).length, canvas.getObjects().length];
    const label = dropZone.getRelatedCanvasObjects().responseOptions;
    const saved = savePage(canvas);
    // An empty page takes all 5 objects off the canvas, but both questions stay in the store, for
    // the page may be shown again.
    showPage(canvas, await buildPage({ objects: [] }));
    const onOtherPage = count();
    showPage(canvas, await buildPage(saved));
    const back = count();
    const isSame = JSON.stringify(savePage(canvas)) === JSON.stringify(saved);
    const objects = canvas.getObjects();
    // Ties this object to the drop zone's question. The single removal below then takes two
    // objects and one question along: 2 and 5 become 1 and 3.
    objects[3].responseForQuestionId = dropZone.questionId;
    canvas.remove(objects[1]);
    return { label, onOtherPage, back, isSame, removed: count() };
  });
  expect(left).toEqual({ label: [], onOtherPage: [2, 0], back: [2, 5], isSame: true, removed: [1, 3] });
});

test("an answer is a step that can be undone, and an edited question is saved", async ({ shared }) => {
  const page = await shared.open("canvas/questions.ts");
  const id = await page.evaluate(() => {
    const question = window.createDefaultQuestion({
      questionText: "Which?",
      responseOptions: ["Leaf", "Root"],
    });
    // The widget is given nothing but an id, so its question has to be in the store first.
    window.questionStore.setQuestion(question);
    window.editor.scene.adding.addShape(new window.KivoraQuestionWidget({ questionId: question.questionId }));
    // Changes are reported with a delay. Flushing makes the new card a step of its own, so that
    // the undo below takes back the answer and not the card.
    window.editor.scene.page.flushThrottledChanges();
    return question.questionId;
  });
  const response = () => page.evaluate((id) => window.questionStore.getResponse(id)?.response, id);
  const widget = () =>
    page.evaluate(() => {
      const scene = window.editor.scene;
      const object = scene.canvas.getObjects().find(({ type }) => type === "kivoraQuestionWidget")!;
      // The centre is a point of the scene; the viewport's transform turns it into one of the
      // canvas, where the mouse can click.
      const { x, y } = object.getCenterPoint().transform(scene.canvas.viewportTransform);
      return { x, y, height: object.height };
    });

  // Nobody taps what they don't see yet.
  await page.waitForFunction(() => !window.editor.scene.canvas.isRenderRequested);
  const { x, y, height } = await widget();
  // The middle of two options lies between them.
  await page.mouse.click(x, y + 80);
  expect(await response()).toEqual(["Root"]);
  await page.evaluate(() => window.editor.change((state) => state.undo()));
  expect(await response()).toBeUndefined();
  await page.evaluate(() => window.editor.change((state) => state.redo()));
  expect(await response()).toEqual(["Root"]);

  const saved = await page.evaluate((id) => {
    const { editor, questionStore, KivoraQuestionWidget } = window;
    const question = questionStore.getQuestion(id)!;
    questionStore.setQuestion({ ...question, responseOptions: Array.from("ABCDEFGH") });
    const card = editor.scene.canvas.getObjects().find((object) => object instanceof KivoraQuestionWidget)!;
    card.onQuestionUpdate();
    editor.scene.page.flushThrottledChanges();
    return editor.page.objects.find(({ type }) => type === "kivoraQuestionWidget")?.height;
  }, id);
  // Eight options instead of two: 6 more at 80 each make 480, and 420 + 480 = 900. The saved
  // height must follow the edit.
  expect([height, saved]).toEqual([420, 900]);
});

test("a question made on a wide page is seen between the tools of a narrow screen, too, and hides no other", async ({
  shared,
}) => {
  const page = await shared.open("canvas/questions.ts");
  const [first, second, ...others] = await page.evaluate(async () => {
    const { createDefaultQuestion, editor, questionStore } = window;
    editor.set({ dimensions: { width: 1200, height: 600 } });
    await editor.open({ objects: [] });
    const { adding, canvas, view } = editor.scene;
    // The first question has two options, A and B, and the eight after it have five each.
    return ["AB", ...Array<string>(8).fill("ABCDE")].map((answers) => {
      const question = createDefaultQuestion({
        questionText: "Which?",
        responseOptions: Array.from(answers),
      });
      questionStore.setQuestion(question);
      adding.addQuestionCard(question);
      const { left, top, width, height } = canvas.getObjects().at(-1)!.getBoundingRect();
      const { tl, br } = canvas.vptCoords;
      // The distance above is turned into pixels of the screen by the scale. The one below keeps
      // the page's units, since it is only checked for being negative.
      const [above, below] = [(top - tl.y) * view.scale, br.y - top - height];
      return { left, right: left + width, above, below };
    });
  });
  // Such a screen shows 1024 of it.
  expect(first.left).toBeGreaterThan(-440);
  // Positions count from the middle of the page. Of the 512 that are visible on each side, 72 stay
  // free beside the card.
  expect(first.right).toBeLessThan(440);
  // There it is turned.
  expect(first.above).toBeGreaterThan(40);
  // A larger one leaves the words of the first in sight, as long as there is room for it.
  expect(second.above).toBeGreaterThan(first.above + 20);
  // Cards can't move down for ever: the last of them must still end within the visible part.
  expect(Math.min(...others.map(({ below }) => below))).toBeGreaterThanOrEqual(0);
});

test("a second question leaves the whole of a long one above it in sight", async ({ shared }) => {
  const page = await shared.open("canvas/questions.ts");
  const [distance, height] = await page.evaluate(async () => {
    const { createDefaultQuestion, editor, questionStore, KivoraQuestionWidget } = window;
    editor.set({ dimensions: { width: 800, height: 1000 } });
    await editor.open({ objects: [] });
    for (const questionText of ["What does a bean that lies in the dark need before ".repeat(3), "Which?"]) {
      const question = createDefaultQuestion({ questionText, responseOptions: ["A", "B"] });
      questionStore.setQuestion(question);
      editor.scene.adding.addQuestionCard(question);
    }
    const cards = editor.scene.canvas.getObjects().filter((card) => card instanceof KivoraQuestionWidget);
    const [first, second] = cards.map((card) => card.getBoundingRect().top);
    // The title is the card's second part. Its height is in the card's own units, so it is scaled
    // before it is compared with the distance between the two cards' tops.
    const [, title] = cards[0]._getObjects();
    return [second - first, title.height * cards[0].scaleY];
  });
  expect(distance).toBeGreaterThanOrEqual(height);
});
