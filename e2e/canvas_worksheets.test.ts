/*
 * Checks how answers are sized, placed and opened on worksheets, across several screen sizes. A
 * sheet of locked questions is opened on an invisible rectangle that gives the page its bounds;
 * then texts are written, dragged or pressed, and the newest one is measured. Positions are in
 * page units from the middle and are turned into canvas pixels just before the mouse or a finger
 * uses them. Measuring ends editing and flushes pending changes, so a test that goes on typing has
 * to open the text again.
 */
import type { Textbox } from "fabric";
import type { Page } from "playwright-core";
import type { SavedObject } from "../src/canvas";
import type { DeviceOptions } from "./chromium";
import { clickTwiceAt, tapFast } from "./fast_presses";
import { expect, test, type SharedPages } from "./shared_pages";
import type { EditorWorkbench } from "./workbench/canvas/editor";

declare const window: Window & EditorWorkbench;

type Point = [x: number, y: number];
/**
 * Each entry is a question and the place of its middle, so ["Seeds", 0, -470] is centred near the
 * upper end at -512.
 */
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
  options: DeviceOptions = {},
): Promise<Page> {
  const page = await shared.open("canvas/editor.tsx", options);
  await page.evaluate(
    async ([dimensions, questions, width]) => {
      const { editor, fabric } = window;
      const pen = { mode: "select", color: "#000000", size: null } as const;
      editor.set({ dimensions, isWorksheet: true, drawingMode: "select", pen });
      const middle = { originX: "center", originY: "center" } as const;
      // Invisible, but it sets the bounds: with the usual 1024 the page reaches from -512 to 512
      // both ways. It comes first in the list, below the texts.
      const page = { type: "rect", kivoraImplicitBounds: true, width, height: 1024, opacity: 0 };
      // Real text boxes are built and turned into plain data, so the saved questions carry the
      // sizes that Fabric has measured. Being locked, they count as the sheet's own texts and not
      // as answers.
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

/**
 * Uses the view as it is at this moment, so a result is stale once the view has moved or been
 * resized. The mouse takes these values for window coordinates, which holds as long as the canvas
 * begins in the window's upper left corner.
 */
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
  // Takes canvas pixels, not page units. The new label has to be in editing mode afterwards, since
  // the text goes to whatever has the focus.
  await page.evaluate((point) => window.editor.scene.adding.addLabel(point), { x, y });
  await page.keyboard.insertText(text);
}

/** The newest text, and what it covers. */
const look = (page: Page) =>
  page.evaluate(() => {
    const { canvas, selection, view, page: shown } = window.editor.scene;
    // Everything has to settle before it is measured: editing ends, pending changes are recorded,
    // and the view is fitted again.
    selection.exitEditingModeOnActiveLabel();
    shown.flushThrottledChanges();
    view.fitViewportToBounds();
    const texts = canvas.getObjects().filter((object) => !object.kivoraImplicitBounds) as Textbox[];
    // The last object is the newest. Taking it off the filtered list leaves just the others to
    // compare it with.
    const label = texts.pop()!;
    const { left, top, width, height } = label.getBoundingRect();
    // They may touch.
    const covers = (other: Textbox) => {
      const box = other.getBoundingRect();
      // The width that both boxes share, negative if they lie apart. Boxes from 0 to 100 and from
      // 99 to 200 share 1, which still counts as touching.
      const across = Math.min(left + width, box.left + box.width) - Math.max(left, box.left);
      return across > 2 && Math.min(top + height, box.top + box.height) - Math.max(top, box.top) > 2;
    };
    // Letters are the size as seen, with the scale included, rounded to tenths so that 25.6 can be
    // compared exactly. The box stays in page units.
    return {
      covers: texts.filter(covers).map(({ text }) => text),
      letters: Math.round(10 * label.fontSize * label.scaleY) / 10,
      page: Math.round(view.viewport.getVirtualDimensions().width),
      box: [left, top, width, height].map(Math.round),
    };
  });

/**
 * A box of [10, 20, 100, 40] has its middle at [60, 40].
 */
const middleOf = ([left, top, width, height]: number[]): Point => [left! + width! / 2, top! + height! / 2];
const words = (count: number) => "water ".repeat(count);

test("an answer has the letters of its worksheet, and spares the next question", async ({ shared }) => {
  // In units of the page: the fortieth part of it. Elsewhere they are 10 pixels, and get smaller before they cover a text.
  const own = 25.6;
  // The number is the least size that is accepted. Ninety words may shrink to 0.6 * 25.6 = 15.36,
  // the other texts not at all.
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
    // The last question but one stands in the middle of a single column, or at -260 on the left of
    // two. The answer is put at -220, in the gap below the question at -370.
    const [, x] = sheet.at(-2)!;
    await write(page, text, [x - 100, -220]);
    const answer = await look(page);
    // The device and the text are compared only so that a failure names its case. The page has to
    // stay 1024 wide: an answer must not stretch it.
    expect([device, text, answer.covers, answer.page]).toEqual([device, text, [], 1024]);
    expect(answer.letters).toBeGreaterThanOrEqual(letters);
  }
});

async function drag(page: Page, from: Point, to: Point): Promise<void> {
  // Both ends are worked out before the button goes down, so a view that moves during the drag
  // can't shift the target.
  const end = await toCanvas(page, to);
  await page.mouse.move(...(await toCanvas(page, from)));
  await page.mouse.down();
  await page.mouse.move(...end, { steps: 8 });
  await page.mouse.up();
}

/**
 * Looking first ends editing and finds the middle to grab; the result is measured after the drop.
 */
async function dragNewest(page: Page, to: Point) {
  await drag(page, middleOf((await look(page)).box), to);
  return look(page);
}

test("an answer gets its own size back where there is room for it, and with fewer words", async ({
  shared,
}) => {
  const page = await openSheet(shared, "laptop", ONE_COLUMN);
  const rewrite = async (text: string) => {
    // Expects the text to be selected already, so that this one press opens it. After an undo it
    // therefore needs a press of its own first.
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

  // The last question stands at 100, so 300 leaves room for all thirty words in full size.
  const large = await dragNewest(page, [0, 300]);
  expect([large.covers, large.letters]).toEqual([[], own.letters]);
  await page.evaluate(() => window.editor.change((state) => state.undo()));
  // One undo takes back both the place and the larger letters that came with the drop.
  expect(await look(page)).toEqual(small);
  await press(page, middleOf(small.box));
  expect(await dragNewest(page, [0, 300])).toEqual(large);

  await page.evaluate(() => window.editor.change((state) => state.undo()));
  await press(page, middleOf(small.box));
  // Compares the whole measurement: with its first word back, the text has the box it began with,
  // too.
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
      // The pens take the lowest 100 pixels, so the free part is that much lower than the canvas.
      // The view is resized before the text is opened again.
      const freeCanvasDimensions = { x: 0, y: 0, width: dimensions.width, height: dimensions.height - 100 };
      window.editor.set({ dimensions, freeCanvasDimensions });
      window.editor.scene.view.resize();
      const text = window.editor.scene.selection.getActiveLabel()!;
      text.enterEditing();
      // Selects the first five letters, "water", so that typing replaces them by a word of the
      // same length.
      text.setSelectionStart(0);
      text.setSelectionEnd(5);
    },
    [DEVICES.laptop] as const,
  );
  await page.keyboard.insertText("light");
  // Top, height and letters may not change. Left and width may, as the new word isn't equally
  // wide.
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
  // The question on the right is 480 wide around 260, so it begins at 260 - 240 = 20.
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

/** What a child has written, each text in turn. */
const answers = (page: Page) =>
  page.evaluate(() => {
    const { selection, canvas } = window.editor.scene;
    // Deselecting ends editing too, so tests also call this just to finish a text.
    selection.deselectActiveObjects();
    return canvas.getObjects("textbox").map((label) => (label as Textbox).text);
  });

test("a double click, or two taps, lead from one ruled line to the next", async ({ shared }) => {
  const centimetre = 1024 / 29.7;
  const sums = ["9 - 2", "8 - 3", "7 - 4", "6 - 5"];
  let start = Date.now() / 1000;
  let miss = 4;
  /** Children miss the middle of a line, now above and now below, and the place of their first tap. */
  const tapTwice = async (page: Page, { x, y }: { x: number; y: number }) => {
    // A full second lies between two pairs and 0.1 seconds within one, so taps on different lines
    // can't be taken for a double tap.
    start++;
    miss = -miss;
    await tapFast(page, x, y + miss, 1, start);
    await tapFast(page, x + 2, y + miss - 1, 1, start + 0.1);
  };
  const cases = [
    ["laptop", clickTwiceAt, {}],
    ["enlargedLaptop", clickTwiceAt, {}],
    ["tablet", tapTwice, { hasTouch: true }],
  ] as const;
  // 724 is the width of A4 at a height of 1024: 1024 / 1.414 is about 724.
  for (const [device, pressTwice, options] of cases) {
    // A4 fills a tablet.
    const page = await openSheet(shared, device, [], 724, options);
    const pressLine = async (line: number) => {
      const [x, y] = await toCanvas(page, [0, line * centimetre]);
      await pressTwice(page, { x, y });
    };
    // Somebody begins on the wrong line.
    await pressLine(1);
    for (const [line, sum] of sums.entries()) {
      await pressLine(line);
      await page.keyboard.type(sum);
      // The text is still selected, and its lower handle may lie on the next line.
      if (line === 1) await page.evaluate(() => window.editor.scene.selection.exitEditingModeOnActiveLabel());
    }
    // One that stands there already is opened.
    await pressLine(2);
    await page.keyboard.type(" = 3");
    expect([device, ...(await answers(page))]).toEqual([device, "9 - 2", "8 - 3", "7 - 4 = 3", "6 - 5"]);
  }
});

test("two taps right below an answer leave it as it is", async ({ shared }) => {
  const page = await openSheet(shared, "phone", [], 724, { hasTouch: true });
  await write(page, "9 - 2", [0, 0]);
  // Called for its effect: it ends the typing, so the taps meet a finished answer.
  await answers(page);
  const [x, y] = await toCanvas(page, [0, 1024 / 29.7]);
  await tapFast(page, x, y);
  await page.keyboard.type("8 - 3");
  expect(await answers(page)).toEqual(["9 - 2", "8 - 3"]);
});

test("single taps lead from a sum to the one above it, and back", async ({ shared }) => {
  const places: Point[] = [
    [0, 0],
    [0, 1024 / 29.7],
  ];
  // A4 fills a tablet: there the lower handle of the first one lies on the second.
  const page = await openSheet(shared, "tablet", [], 724, { hasTouch: true });
  await write(page, "24", places[0]!);
  await answers(page);
  await write(page, "36", places[1]!);
  let start = Date.now() / 1000;
  for (const place of places) {
    const [x, y] = await toCanvas(page, place);
    // The first ends what is typed, the second selects, and the third opens.
    for (let tap = 0; tap < 3; tap++) await tapFast(page, x, y, 1, start++);
    // A tap may set the cursor anywhere in the number; End makes sure that the mark is added
    // behind it.
    await page.keyboard.press("End");
    await page.keyboard.type("!");
  }
  expect(await answers(page)).toEqual(["24!", "36!"]);
});

test("a double click right below an answer opens what a teacher has written there", async ({ shared }) => {
  const page = await openSheet(shared, "laptop", []);
  await page.evaluate(() => {
    const place = { left: 0, top: 40, width: 200, originX: "center", originY: "center" } as const;
    // Added straight to the canvas and not through the tool for answers, it stands for a text of
    // the sheet. It comes first in the list because it was there first.
    window.editor.scene.canvas.add(new window.fabric.Textbox("Class:", { ...place, fontSize: 25 }));
  });
  await write(page, "9 - 2", [0, 0]);
  const [x, y] = await toCanvas(page, [0, 40]);
  await clickTwiceAt(page, { x, y });
  await page.keyboard.type(" 3");
  expect(await answers(page)).toEqual(["Class: 3", "9 - 2"]);
});

test("a double click on the handle that turns an answer begins no other, and opens none", async ({
  shared,
}) => {
  const page = await openSheet(shared, "laptop", []);
  await write(page, "9 - 2", [0, 0]);
  const { x, y } = await page.evaluate(() => {
    const { selection } = window.editor.scene;
    selection.exitEditingModeOnActiveLabel();
    // The handle above the text that rotates it. Fabric keeps these places in canvas pixels, so
    // they need no conversion.
    return selection.getActiveObject()!.oCoords.mtr!;
  });
  await clickTwiceAt(page, { x, y });
  // If the double click had opened a text or begun one, the mark would show up in the list.
  await page.keyboard.type("!");
  expect(await answers(page)).toEqual(["9 - 2"]);
});

test("the frame of a short answer joins its handles, and leaves what stands beside it alone once somebody types", async ({
  shared,
}) => {
  const page = await openSheet(shared, "phone", []);
  const colorsBetweenHandles = () =>
    page.evaluate(() => {
      const { canvas, selection } = window.editor.scene;
      canvas.renderAll();
      const { tr, mr } = selection.getActiveObject()!.oCoords;
      // Reads a row of ten pixels across the right edge, halfway between the upper and the middle
      // handle. Seen as 32-bit numbers, each pixel is one value, so the set counts colours: one
      // means that no frame is drawn there.
      const { data } = canvas.getContext().getImageData(mr.x - 5, (tr.y + mr.y) / 2, 10, 1);
      return new Set(new Uint32Array(data.buffer)).size;
    });
  // An empty text stays in editing, and its frame is still there; after the first letters it has
  // to be gone.
  await write(page, "", [0, 0]);
  expect(await colorsBetweenHandles()).toBeGreaterThan(1);
  await page.keyboard.insertText("11");
  expect(await colorsBetweenHandles()).toBe(1);
});

test("a double click, or two taps, on a response frame right below an answer start its tool once", async ({
  shared,
}) => {
  const text = "nine minus two is seven";
  const cases: [hasTouch: boolean, x: number, tools: string[]][] = [
    [false, 0, ["camera"]],
    [true, 0, ["camera"]],
    // Beside its middle two taps add no text, either.
    [true, 120, []],
  ];
  // The frame is 150 high around 75 and so begins at 0, at the middle of the answer. A press at 30
  // is inside it, just below the words.
  for (const [hasTouch, left, tools] of cases) {
    const page = await openSheet(shared, "laptop", [], 1024, { hasTouch });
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
      // Keeps what the sheet has and adds the frame, since opening sets the whole page.
      await editor.open({ objects: [...editor.page.objects, { ...frame, ...middle } as SavedObject] });
    });
    await write(page, text, [0, 0]);
    const [x, y] = await toCanvas(page, [left, 30]);
    await (hasTouch ? tapFast(page, x, y) : clickTwiceAt(page, { x, y }));
    await page.keyboard.type("!");
    const started = await page.evaluate(() => window.editor.calls.filter(([name]) => name === "onStartTool"));
    // The tool is listed once, not once per press, and the typed mark has gone into no text.
    expect([started.map(([, tool]) => tool), await answers(page)]).toEqual([tools, [text]]);
  }
});

test("a mouse that misses its line a little still sets the cursor there", async ({ shared }) => {
  const page = await openSheet(shared, "laptop", []);
  await write(page, "Zebra lion", [0, 0]);
  const top = await page.evaluate(() => window.editor.scene.canvas.getActiveObject()!.getBoundingRect().top);
  // Whoever corrects the place at once is no double click.
  await press(page, [-20, 0]);
  // This press is 8 units above the text's box, and comes right after one at another place inside
  // it.
  await press(page, [0, top - 8]);
  await page.keyboard.press("Backspace");
  await look(page);
  const texts = await page.evaluate(() =>
    window.editor.scene.canvas.getObjects("textbox").map((label) => (label as Textbox).text.length),
  );
  // "Zebra lion" has ten letters. Nine are left if the cursor was still in the text; a text that
  // was closed would keep ten or be gone.
  expect(texts).toEqual([9]);
});

test("an answer covers the air above the next one, and no accents there", async ({ shared }) => {
  const lettersAbove = async (text: string) => {
    const page = await openSheet(shared, "laptop", []);
    await write(page, text, [0, 30]);
    await look(page);
    // The second text goes 30 units above the first, so close that only the empty space over the
    // lower letters lets it keep its size.
    await write(page, "Roots", [0, 0]);
    return (await look(page)).letters;
  };
  expect(await lettersAbove("Ete")).toBe(25.6);
  // The accents fill that space, so the text above has to shrink.
  expect(await lettersAbove("Été")).toBeLessThan(25.6);
});

test("what stands beside a sheet of paper makes no answers on it larger", async ({ shared }) => {
  // Nobody sees where a page ends that has only texts.
  for (const isPaper of [true, false]) {
    const page = await openSheet(shared, "laptop", [], 724);
    if (isPaper) {
      await page.evaluate(() => {
        const { editor, fabric } = window;
        // A blank picture as large as the sheet plays the paper. Without it only the invisible
        // bounds tell where the page ends.
        const photo = Object.assign(document.createElement("canvas"), { width: 724, height: 1024 });
        const middle = { originX: "center", originY: "center", left: 0, top: 0 } as const;
        editor.scene.canvas.add(new fabric.FabricImage(photo, middle));
      });
    }
    await write(page, "Olivia", [800, -400]);
    await look(page);
    await write(page, words(14), [200, 0]);
    const answer = await look(page);
    const end = answer.box[0]! + answer.box[2]!;
    // Half of 724 is 362, the right end of the paper. With paper both checks hold; without it both
    // have to fail, as "Olivia" at 800 then widens what counts as the page.
    expect([answer.letters === 25.6, end <= 362]).toEqual([isPaper, isPaper]);
    // Questions may stand there, too, with letters of the page.
    await write(page, "Frogs", [-800, -400]);
    expect((await look(page)).letters).toBeGreaterThan(40);
  }
});

test("an answer keeps the letters that somebody has given it on a trackpad", async ({ shared }) => {
  const page = await openSheet(shared, "laptop", ONE_COLUMN);
  await write(page, "Roots", [0, 300]);
  const { box, letters } = await look(page);
  await page.mouse.move(...(await toCanvas(page, middleOf(box))));
  await page.keyboard.down("Control");
  // Browsers report a pinch on a trackpad as a wheel event with Control held. The mouse has to be
  // over the text, and a negative distance enlarges it.
  await page.mouse.wheel(0, -10);
  await page.keyboard.up("Control");
  const larger = await look(page);
  expect(larger.letters).toBeGreaterThan(letters);
  await press(page, middleOf(box));
  await page.keyboard.press("End");
  await page.keyboard.insertText(" drink");
  // Adding a word must not bring back the size that the sheet would have given.
  expect((await look(page)).letters).toBe(larger.letters);
});

test("a line stays where it is written or dropped among the pens, and a longer text moves up", async ({
  shared,
}) => {
  const { width, height } = DEVICES.laptop;
  const openAbovePens = async () => {
    const page = await openSheet(shared, "laptop", []);
    // Leaves out the lowest 80 pixels, where the pens lie; the canvas itself keeps its full
    // height.
    const freeCanvasDimensions = { x: 0, y: 0, width, height: height - 80 };
    await page.evaluate((area) => window.editor.set({ freeCanvasDimensions: area }), freeCanvasDimensions);
    return page;
  };
  const page = await openAbovePens();
  await write(page, "I like frogs", [0, 480]);
  const { letters, box } = await look(page);
  expect(letters).toBe(25.6);
  expect(Math.abs(middleOf(box)[1] - 480)).toBeLessThan(2);
  const dropped = await dragNewest(page, [-200, 485]);
  expect(Math.abs(middleOf(dropped.box)[1] - 485)).toBeLessThan(2);

  // The result isn't kept, as the test goes on with the page from above. That relies on the shared
  // page being the same one each time.
  await openAbovePens();
  await write(page, words(30), [0, 480]);
  const [, top, , size] = (await look(page)).box;
  // The text was begun at 480, and now even its lower end has to be above that.
  expect(top! + size!).toBeLessThan(480);

  // But not onto the answer above it.
  await openAbovePens();
  await write(page, "They swim", [0, 445]);
  const above = (await look(page)).box;
  // The line break gives the text a second line, so it would have to move up, but the answer at
  // 445 is in the way.
  await write(page, "They eat flies\n", [0, 485]);
  expect((await look(page)).box[1]).toBeGreaterThan(middleOf(above)[1]);
});

test("a long answer that is dropped between two questions stands between them", async ({ shared }) => {
  const page = await openSheet(shared, "laptop", ONE_COLUMN);
  await write(page, words(8), [0, 300]);
  // The questions stand at -70 and 100, so 15 is exactly halfway between them.
  const { box } = await dragNewest(page, [0, 15]);
  expect(Math.abs(middleOf(box)[1] - 15)).toBeLessThan(20);
});

test("a name stays at the arrow that it is dragged to while it is empty", async ({ shared }) => {
  const page = await openSheet(shared, "laptop", ONE_COLUMN);
  await write(page, "L", [0, -220]);
  // Leaves an empty text that is still being edited, which is what gets dragged.
  await page.keyboard.press("Backspace");
  // Most of an empty one would lie beyond the page.
  await drag(page, [0, -220], [-370, 300]);
  await page.keyboard.insertText("Root");
  const [x, y] = middleOf((await look(page)).box);
  // The middle of the word may be off by less than 3 units either way, although the box was empty
  // when it was dropped.
  expect([Math.abs(x + 370), Math.abs(y - 300)].map((distance) => distance < 3)).toEqual([true, true]);
});

test("what a teacher has written stays as it is when a child fills in a word", async ({ shared }) => {
  // The text to fill in comes last, because the measurement takes the last one for the newest.
  const page = await openSheet(shared, "laptop", [
    ["Why?", 0, 60],
    ["Frogs live in\nand on land.", 0, 0],
  ]);
  const before = await look(page);
  await page.evaluate(() => {
    const { canvas } = window.editor.scene;
    const text = canvas.getObjects().at(-1) as Textbox;
    // Position 13 is right behind "Frogs live in", before the line break. The text was opened as
    // locked, so it is made editable here.
    text.set({ editable: true, selectionStart: 13, selectionEnd: 13 });
    canvas.setActiveObject(text);
    text.enterEditing();
  });
  await page.keyboard.insertText(" water");
  // Size, box and covered texts all have to be equal: the rules that resize answers must not touch
  // a teacher's text.
  expect(await look(page)).toEqual(before);
});

test("on a phone a text begins on the worksheet, and a finger can move it however small it is", async ({
  shared,
}) => {
  // Fitted into 390 pixels, a page of 1800 units gets about 0.22 pixels per unit, so letters of
  // 25.6 units are under 6 pixels high.
  const page = await openSheet(shared, "phone", ONE_COLUMN, 1800);
  await page.evaluate(() => void window.editor.scene.adding.addLabel());
  await page.keyboard.insertText("Roots");
  const [, top] = (await look(page)).box;
  // The page is 1024 high around 0, so -512 is its upper end. No place was given for this text.
  expect(top).toBeGreaterThan(-512);

  await write(page, words(8), [0, 20]);
  const { box: from } = await look(page);
  const { box: to } = await dragNewest(page, [0, 330]);
  // The drag covers about 310 units. A rise of more than 200 shows that the finger's target was
  // the text and not one of its handles.
  expect(to[1]).toBeGreaterThan(from[1]! + 200);
});
