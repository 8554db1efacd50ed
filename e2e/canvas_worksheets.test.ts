import type { Textbox } from "fabric";
import type { Page } from "playwright-core";
import type { SavedObject } from "../src/canvas";
import { clickTwiceAt } from "./fast_presses";
import { expect, test, type SharedPages } from "./shared_pages";
import type { EditorWorkbench } from "./workbench/canvas/editor";

declare const window: Window & EditorWorkbench;

type Point = [x: number, y: number];
type Sheet = [text: string, ...middle: Point][];

/** What each of them leaves for the page. */
const DEVICES = {
  laptop: { width: 1264, height: 573 },
  enlargedLaptop: { width: 853, height: 378 },
  tablet: { width: 810, height: 1020 },
  phone: { width: 390, height: 784 },
  lyingPhone: { width: 844, height: 330 },
};

/** In units of a page that is 1024 wide and high, from its middle. */
const ONE_COLUMN: Sheet = [
  ["Seeds", 0, -470],
  ["1. What does it need?", 0, -370],
  ["2. What comes first?", 0, -70],
  ["3. Why?", 0, 100],
];
const TWO_COLUMNS: Sheet = [
  ["1. Who floats?", -260, -370],
  ["2. Who swims?", 260, -370],
  ["3. Who drinks?", -260, 30],
  ["4. Who sinks?", 260, 30],
];

async function openSheet(
  shared: SharedPages,
  device: keyof typeof DEVICES,
  sheet: Sheet,
  pageWidth = 1024,
): Promise<Page> {
  const page = await shared.open("canvas/editor.tsx");
  await page.evaluate(
    async ([dimensions, questions, width]) => {
      const { editor, fabric } = window;
      const pen = { mode: "select", color: "#000000", size: null } as const;
      editor.set({ dimensions, isWorksheet: true, drawingMode: "select", pen });
      const middle = { originX: "center", originY: "center" } as const;
      const page = { type: "rect", kivoraImplicitBounds: true, width, height: 1024, opacity: 0 };
      const texts = questions.map(([text, left, top]) => {
        const label = new fabric.Textbox(text, { left, top, width: 480, ...middle });
        return { ...label.toObject(), kivoraLockStatus: "locked" } as SavedObject;
      });
      await editor.open({ objects: [{ ...page, left: 0, top: 0, strokeWidth: 0, ...middle }, ...texts] });
    },
    [DEVICES[device], sheet, pageWidth] as const,
  );
  return page;
}

const toCanvas = (page: Page, point: Point): Promise<Point> =>
  page.evaluate(([x, y]) => {
    const { fabric, editor } = window;
    const { x: left, y: top } = new fabric.Point(x, y).transform(editor.scene.canvas.viewportTransform);
    return [left, top];
  }, point);

async function press(page: Page, at: Point): Promise<void> {
  await page.mouse.click(...(await toCanvas(page, at)));
}

async function write(page: Page, text: string, at: Point): Promise<void> {
  const [x, y] = await toCanvas(page, at);
  await page.evaluate((point) => window.editor.scene.adding.addLabel(point), { x, y });
  await page.keyboard.insertText(text);
}

/** The newest text, and what it covers. */
const look = (page: Page) =>
  page.evaluate(() => {
    const { canvas, selection, view, page: shown } = window.editor.scene;
    selection.exitEditingModeOnActiveLabel();
    shown.flushThrottledChanges();
    view.fitViewportToBounds();
    const texts = canvas.getObjects().filter((object) => !object.kivoraImplicitBounds) as Textbox[];
    const label = texts.pop()!;
    const { left, top, width, height } = label.getBoundingRect();
    // They may touch.
    const covers = (other: Textbox) => {
      const box = other.getBoundingRect();
      const across = Math.min(left + width, box.left + box.width) - Math.max(left, box.left);
      return across > 2 && Math.min(top + height, box.top + box.height) - Math.max(top, box.top) > 2;
    };
    return {
      covers: texts.filter(covers).map(({ text }) => text),
      letters: Math.round(10 * label.fontSize * label.scaleY) / 10,
      page: Math.round(view.viewport.getVirtualDimensions().width),
      box: [left, top, width, height].map(Math.round),
    };
  });

const middleOf = ([left, top, width, height]: number[]): Point => [left! + width! / 2, top! + height! / 2];
const words = (count: number) => "water ".repeat(count);

test("an answer has the letters of its worksheet, and spares the next question", async ({ shared }) => {
  // In units of the page: the fortieth part of it. Elsewhere they are 10 pixels, and get smaller before they cover a text.
  const own = 25.6;
  const cases: [keyof typeof DEVICES, Sheet, text: string, letters: number][] = [
    ["laptop", ONE_COLUMN, words(30), own],
    ["laptop", TWO_COLUMNS, words(14), own],
    ["laptop", ONE_COLUMN, words(90), 0.6 * own],
    // It has no spaces.
    ["laptop", ONE_COLUMN, "青蛙在水里".repeat(20), own],
    ["tablet", ONE_COLUMN, words(30), own],
    ["phone", ONE_COLUMN, words(30), own],
    ["phone", TWO_COLUMNS, words(30), own],
    ["lyingPhone", TWO_COLUMNS, words(14), own],
  ];
  for (const [device, sheet, text, letters] of cases) {
    const page = await openSheet(shared, device, sheet);
    const [, x] = sheet.at(-2)!;
    await write(page, text, [x - 100, -220]);
    const answer = await look(page);
    expect([device, text, answer.covers, answer.page]).toEqual([device, text, [], 1024]);
    expect(answer.letters).toBeGreaterThanOrEqual(letters);
  }
});

async function drag(page: Page, from: Point, to: Point): Promise<void> {
  const end = await toCanvas(page, to);
  await page.mouse.move(...(await toCanvas(page, from)));
  await page.mouse.down();
  await page.mouse.move(...end, { steps: 8 });
  await page.mouse.up();
}

async function dragNewest(page: Page, to: Point) {
  await drag(page, middleOf((await look(page)).box), to);
  return look(page);
}

test("an answer gets its own size back where there is room for it, and with fewer words", async ({
  shared,
}) => {
  const page = await openSheet(shared, "laptop", ONE_COLUMN);
  const rewrite = async (text: string) => {
    await press(page, middleOf((await look(page)).box));
    await page.keyboard.press("ControlOrMeta+a");
    await page.keyboard.insertText(text);
    return look(page);
  };
  // Between two questions that hardly leave room for a line.
  await write(page, "Roots", [0, 20]);
  const own = await look(page);
  const small = await rewrite(words(30));
  expect(small.letters).toBeLessThan(own.letters);

  const large = await dragNewest(page, [0, 300]);
  expect([large.covers, large.letters]).toEqual([[], own.letters]);
  await page.evaluate(() => window.editor.change((state) => state.undo()));
  expect(await look(page)).toEqual(small);
  await press(page, middleOf(small.box));
  expect(await dragNewest(page, [0, 300])).toEqual(large);

  await page.evaluate(() => window.editor.change((state) => state.undo()));
  await press(page, middleOf(small.box));
  expect(await rewrite("Roots")).toEqual(own);
});

test("an answer keeps its letters when it is corrected where the pens lie over the page's end", async ({
  shared,
}) => {
  const page = await openSheet(shared, "tablet", TWO_COLUMNS);
  await write(page, words(14), [0, 400]);
  const { box, letters } = await look(page);
  await page.evaluate(
    ([dimensions]) => {
      const freeCanvasDimensions = { x: 0, y: 0, width: dimensions.width, height: dimensions.height - 100 };
      window.editor.set({ dimensions, freeCanvasDimensions });
      window.editor.scene.view.resize();
      const text = window.editor.scene.selection.getActiveLabel()!;
      text.enterEditing();
      text.setSelectionStart(0);
      text.setSelectionEnd(5);
    },
    [DEVICES.laptop] as const,
  );
  await page.keyboard.insertText("light");
  expect(await look(page)).toMatchObject({
    letters,
    box: [expect.any(Number), ...box.slice(1, 2), expect.any(Number), box[3]],
  });
});

test("an answer is as wide as its words, up to what stands beside its question", async ({ shared }) => {
  const page = await openSheet(shared, "laptop", TWO_COLUMNS);
  await write(page, "Frogs", [-260, -220]);
  expect((await look(page)).box[2]).toBeLessThan(150);
  await write(page, words(14), [-260, -150]);
  const [left, , width] = (await look(page)).box;
  expect(left! + width!).toBeLessThanOrEqual(20);
});

test("answers stand on ruled lines, in whatever order they are written", async ({ shared }) => {
  // On a sheet of A4.
  const centimetre = 1024 / 29.7;
  const cases: [keyof typeof DEVICES, text: string][] = [
    ["laptop", "12 - 5 = 7"],
    ["enlargedLaptop", "12 - 5 = 7"],
    ["tablet", "12 - 5 = 7"],
    ["phone", "12 - 5 = 7"],
    ["laptop", "happy frogs"],
  ];
  for (const [device, text] of cases) {
    const page = await openSheet(shared, device, []);
    for (const line of [0, 1, 2, 3, 4, 6, 5]) {
      await write(page, text, [0, line * centimetre]);
      const { box, letters } = await look(page);
      const isOnLine = Math.abs(middleOf(box)[1] - line * centimetre) < 2;
      expect([device, text, line, isOnLine, letters >= 25.6]).toEqual([device, text, line, true, true]);
    }
  }
});

test("an answer that is dropped on a ruled line stands there, also right above another", async ({
  shared,
}) => {
  const centimetre = 1024 / 29.7;
  const page = await openSheet(shared, "laptop", []);
  await write(page, "happy frogs", [0, centimetre]);
  await look(page);
  for (const line of [2, 0]) {
    await write(page, "jump by day", [0, 10 * centimetre]);
    const { box } = await dragNewest(page, [0, line * centimetre]);
    expect(Math.abs(middleOf(box)[1] - line * centimetre)).toBeLessThan(3);
  }
});

test("a mouse leads from one ruled line to the next by double clicks", async ({ shared }) => {
  const centimetre = 1024 / 29.7;
  const sums = ["9 - 2", "8 - 3", "7 - 4", "6 - 5"];
  for (const device of ["laptop", "enlargedLaptop"] as const) {
    const page = await openSheet(shared, device, []);
    for (const [line, sum] of sums.entries()) {
      const [x, y] = await toCanvas(page, [0, line * centimetre]);
      await clickTwiceAt(page, { x, y });
      await page.keyboard.type(sum);
    }
    // One that stands there already is opened.
    const [x, y] = await toCanvas(page, [0, 2 * centimetre]);
    await clickTwiceAt(page, { x, y });
    await page.keyboard.type(" = 3");
    const written = await page.evaluate(() => {
      const { selection, canvas } = window.editor.scene;
      selection.deselectActiveObjects();
      return canvas.getObjects("textbox").map((label) => (label as Textbox).text);
    });
    expect([device, ...written]).toEqual([device, "9 - 2", "8 - 3", "7 - 4 = 3", "6 - 5"]);
  }
});

test("a double click on a response frame right below an answer starts its tool once", async ({ shared }) => {
  const page = await openSheet(shared, "laptop", []);
  await page.evaluate(async () => {
    const { editor } = window;
    const middle = { originX: "center", originY: "center" } as const;
    const frame = {
      type: "kivoraShortcut",
      toolTypes: ["camera"],
      top: 75,
      left: 0,
      width: 300,
      height: 150,
    };
    await editor.open({ objects: [...editor.page.objects, { ...frame, ...middle } as SavedObject] });
  });
  await write(page, "9 - 2", [0, 0]);
  const [x, y] = await toCanvas(page, [0, 30]);
  await clickTwiceAt(page, { x, y });
  const started = await page.evaluate(() => window.editor.calls.filter(([name]) => name === "onStartTool"));
  expect(started.map(([, tool]) => tool)).toEqual(["camera"]);
});

test("a mouse that misses its line a little still sets the cursor there", async ({ shared }) => {
  const page = await openSheet(shared, "laptop", []);
  await write(page, "Zebra lion", [0, 0]);
  const top = await page.evaluate(() => window.editor.scene.canvas.getActiveObject()!.getBoundingRect().top);
  // Whoever corrects the place at once is no double click.
  await press(page, [-20, 0]);
  await press(page, [0, top - 8]);
  await page.keyboard.press("Backspace");
  await look(page);
  const texts = await page.evaluate(() =>
    window.editor.scene.canvas.getObjects("textbox").map((label) => (label as Textbox).text.length),
  );
  expect(texts).toEqual([9]);
});

test("an answer covers the air above the next one, and no accents there", async ({ shared }) => {
  const lettersAbove = async (text: string) => {
    const page = await openSheet(shared, "laptop", []);
    await write(page, text, [0, 30]);
    await look(page);
    await write(page, "Roots", [0, 0]);
    return (await look(page)).letters;
  };
  expect(await lettersAbove("Ete")).toBe(25.6);
  expect(await lettersAbove("Été")).toBeLessThan(25.6);
});

test("an answer keeps the letters that somebody has given it on a trackpad", async ({ shared }) => {
  const page = await openSheet(shared, "laptop", ONE_COLUMN);
  await write(page, "Roots", [0, 300]);
  const { box, letters } = await look(page);
  await page.mouse.move(...(await toCanvas(page, middleOf(box))));
  await page.keyboard.down("Control");
  await page.mouse.wheel(0, -10);
  await page.keyboard.up("Control");
  const larger = await look(page);
  expect(larger.letters).toBeGreaterThan(letters);
  await press(page, middleOf(box));
  await page.keyboard.press("End");
  await page.keyboard.insertText(" drink");
  expect((await look(page)).letters).toBe(larger.letters);
});

test("a long answer that is dropped between two questions stands between them", async ({ shared }) => {
  const page = await openSheet(shared, "laptop", ONE_COLUMN);
  await write(page, words(8), [0, 300]);
  const { box } = await dragNewest(page, [0, 15]);
  expect(Math.abs(middleOf(box)[1] - 15)).toBeLessThan(20);
});

test("a name stays at the arrow that it is dragged to while it is empty", async ({ shared }) => {
  const page = await openSheet(shared, "laptop", ONE_COLUMN);
  await write(page, "L", [0, -220]);
  await page.keyboard.press("Backspace");
  // Most of an empty one would lie beyond the page.
  await drag(page, [0, -220], [-370, 300]);
  await page.keyboard.insertText("Root");
  const [x, y] = middleOf((await look(page)).box);
  expect([Math.abs(x + 370), Math.abs(y - 300)].map((distance) => distance < 3)).toEqual([true, true]);
});

test("what a teacher has written stays as it is when a child fills in a word", async ({ shared }) => {
  const page = await openSheet(shared, "laptop", [
    ["Why?", 0, 60],
    ["Frogs live in\nand on land.", 0, 0],
  ]);
  const before = await look(page);
  await page.evaluate(() => {
    const { canvas } = window.editor.scene;
    const text = canvas.getObjects().at(-1) as Textbox;
    text.set({ editable: true, selectionStart: 13, selectionEnd: 13 });
    canvas.setActiveObject(text);
    text.enterEditing();
  });
  await page.keyboard.insertText(" water");
  expect(await look(page)).toEqual(before);
});

test("on a phone a text begins on the worksheet, and a finger can move it however small it is", async ({
  shared,
}) => {
  const page = await openSheet(shared, "phone", ONE_COLUMN, 1800);
  await page.evaluate(() => void window.editor.scene.adding.addLabel());
  await page.keyboard.insertText("Roots");
  const [, top] = (await look(page)).box;
  expect(top).toBeGreaterThan(-512);

  await write(page, words(8), [0, 20]);
  const { box: from } = await look(page);
  const { box: to } = await dragNewest(page, [0, 330]);
  expect(to[1]).toBeGreaterThan(from[1]! + 200);
});
