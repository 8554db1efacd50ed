/*
 * Drives the canvas editor in a real browser and checks what a page record looks like after it has
 * been loaded and serialized again. Each test opens the same workbench and works through
 * `window.editor`, whose `calls` log shows which callbacks ran and in what order. Records go in
 * through `open` or a render and come back through `serializeJSONOnly`. The timing tests also rely
 * on the throttle and the gate, so the order of their steps and the length of their waits matter.
 */
import type { Page } from "playwright-core";
import type { CanvasSceneData } from "../src/canvas/page_format/canvas_scene_data";
import { expect, test } from "./shared_pages";
import type { EditorWorkbench } from "./workbench/canvas/editor";

declare const window: Window & EditorWorkbench;

/**
 * Handed to `page.evaluate` as an argument where the browser needs it, because a callback run
 * there can't see this module's constants.
 */
const PLAIN = {
  left: 10,
  top: 20,
  width: 100,
  height: 80,
  scaleX: 1,
  scaleY: 1,
  strokeWidth: 0,
  fill: "#00ff00",
};

/** Opens the page and returns it as it is saved again. */
const reopen = (page: Page, record: object): Promise<CanvasSceneData> =>
  page.evaluate(async (stored) => {
    await window.editor.open(stored as CanvasSceneData);
    // The JSON round trip drops undefined fields and leaves plain data, which can cross from the
    // browser to the test and be compared with the record.
    return JSON.parse(JSON.stringify(window.editor.scene.page.serializeJSONOnly())) as CanvasSceneData;
  }, record);

/**
 * Keeps the order of the log and covers everything since it was last emptied. Tests that count
 * from a certain point set `calls.length` to 0 first.
 */
const callsOf = (page: Page, ...names: string[]) =>
  page.evaluate((wanted) => window.editor.calls.filter(([name]) => wanted.includes(name)), names);

test("what can't be drawn keeps its place, and is saved as it came", async ({ shared }) => {
  const page = await shared.open("canvas/editor.tsx");
  // The group has to stay last: the checks below cut off the final entry and treat it separately.
  const lost: Record<string, object> = {
    "a photo that doesn't load": {
      ...PLAIN,
      type: "image",
      src: "http://localhost/gone.png",
      left: 600,
      src_S3id: "s3",
    },
    "a video without its poster": { ...PLAIN, type: "kivoraVideo", videoSrc_S3id: "s3" },
    "an unknown kind": { ...PLAIN, type: "kivoraHologram", depth: 3 },
    "no object at all": { ...PLAIN, type: "shadow" },
    "a place beyond all pages": { ...PLAIN, type: "rect", left: 1e300 },
    "a path without end": {
      ...PLAIN,
      type: "path",
      path: [
        ["M", 0, 0],
        ["L", 1e30, 0],
      ],
    },
    "a colour that is none": {
      ...PLAIN,
      type: "rect",
      fill: {
        type: "linear",
        coords: { x1: 0, y1: 0, x2: 9, y2: 9 },
        colorStops: [{ offset: 0, color: "nope" }],
      },
    },
    "dashes that are none": {
      ...PLAIN,
      type: "rect",
      stroke: "#000000",
      strokeWidth: 2,
      strokeDashArray: "abc",
    },
    "a text that is none": { ...PLAIN, type: "textbox", text: 7 },
    "a group around a lost photo": {
      ...PLAIN,
      type: "group",
      objects: [{ ...PLAIN, type: "image", src: "http://localhost/gone.png" }],
    },
  };
  const records = Object.values(lost);
  const good = { ...PLAIN, type: "rect" };
  // The null entry leaves no gap and isn't reported as a failure. With ten records before it,
  // `good` is saved at index 10, not 11.
  const saved = await reopen(page, { background: "#ffffff", objects: [...records, null, good] });

  // All but the group, which is there with a hole in it.
  expect(await callsOf(page, "onFailedObjectDeserialization")).toHaveLength(records.length - 1);
  const names = Object.keys(lost);
  for (const [index, name] of names.slice(0, -1).entries()) {
    // The name is compared along with the record so that a failing check tells which kind it was.
    expect([name, saved.objects[index]]).toEqual([name, records[index]]);
  }
  expect(saved.objects[names.length - 1].objects).toEqual([
    { ...PLAIN, type: "image", src: "http://localhost/gone.png" },
  ]);
  expect(saved.objects[names.length]).toMatchObject(good);
  // The lost photo reaches to 650, so the page is 1300 wide.
  const [width, isHidden] = await page.evaluate(() => {
    // `left` is the middle of the photo: 600 plus half of its width of 100 gives 650, and the page
    // spans that on both sides of zero. The objects at 1e300 and 1e30 must not count here, or the
    // width would be enormous.
    const { canvas, view } = window.editor.scene;
    const { viewport } = view;
    const [photo] = canvas.getObjects();
    return [viewport.getVirtualDimensions().width, !photo.evented && photo.isNotVisible()];
  });
  expect([width, isHidden]).toEqual([1300, true]);
});

test("a hostile page harms neither the canvas nor what is saved", async ({ shared }) => {
  const page = await shared.open("canvas/editor.tsx");
  // Parsed from text because `JSON.parse` makes `__proto__` an ordinary own key, while in an
  // object literal it would set the prototype. The other keys share their names with methods and
  // links of Fabric's own objects, such as `render` and `canvas`, which a plain copy of the record
  // would overwrite.
  const attack = JSON.parse(`{
    "render": "x", "toObject": null, "canvas": {}, "group": {}, "parent": {}, "controls": {}, "_objects": 3,
    "__proto__": { "evented": false }, "shadow": { "color": "#000", "blur": 1, "toObject": 1, "__proto__": null }
  }`) as object;
  const saved = await reopen(page, {
    backgroundColor: { type: "pattern", source: "http://localhost/gone.png", repeat: "repeat" },
    destroyed: true,
    objects: [
      { ...PLAIN, ...attack, type: "rect" },
      { ...PLAIN, type: "group", objects: [{ ...PLAIN, ...attack, type: "rect" }] },
      { ...PLAIN, type: "rect", clipPath: { ...PLAIN, ...attack, type: "rect" } },
    ],
  });
  // Three records come back as four objects, since the loaded page also holds a rect of its own
  // behind them in the list.
  expect(saved.objects.map(({ type }) => type)).toEqual(["rect", "group", "rect", "rect"]);
  expect(saved.backgroundColor).toMatchObject({ type: "pattern", source: "http://localhost/gone.png" });
  await page.evaluate(() => window.editor.set({ drawingMode: "select" }));
  // Picking an object by a click runs code that saving doesn't, so a canvas that still serializes
  // could fail here.
  await page.mouse.click(410, 310);
  expect(await page.evaluate(() => window.editor.scene.selection.getActiveObject()?.type)).toBe("rect");
});

test("ten thousand objects load, and the page is the same when it is saved", async ({ shared }) => {
  const page = await shared.open("canvas/editor.tsx");
  const [count, isSame] = await page.evaluate(async (plain) => {
    const { editor } = window;
    // Lays out a grid of 100 by 100 with steps of 9, from -450 to 441. Index 250, for example, is
    // a circle in column 50 and row 2, at left 0 and top -432.
    const objects = Array.from({ length: 10_000 }, (_, index) => ({
      ...plain,
      type: index % 2 ? "rect" : "circle",
      left: (index % 100) * 9 - 450,
      top: Math.floor(index / 100) * 9 - 450,
    }));
    await editor.open({ background: "#eeeeee", objects });
    const saved = JSON.stringify(editor.scene.page.serializeJSONOnly());
    await editor.open(JSON.parse(saved));
    // Comparing strings also catches a changed order of keys. The count is 10,001 after the second
    // load as well, so the page's own rect isn't added again when the saved data already has it.
    return [
      editor.scene.canvas.getObjects().length,
      JSON.stringify(editor.scene.page.serializeJSONOnly()) === saved,
    ];
  }, PLAIN);
  expect([count, isSame]).toEqual([10_001, true]);
});

test("pictures keep their addresses as they came", async ({ shared }) => {
  const page = await shared.open("canvas/editor.tsx");
  const body = '<svg xmlns="http://www.w3.org/2000/svg" width="8" height="8"/>';
  // The route has to be in place before the page is loaded, so that the picture really arrives. A
  // browser resolves `/dots.svg` to a full address on the element, and that must not replace the
  // short one in the record.
  await page.route("**/dots.svg", (route) => route.fulfill({ contentType: "image/svg+xml", body }));
  const saved = await reopen(page, {
    backgroundColor: { type: "pattern", source: "/dots.svg", repeat: "repeat" },
    objects: [{ ...PLAIN, type: "image", src: "/dots.svg" }],
  });
  expect(saved.backgroundColor).toMatchObject({ source: "/dots.svg" });
  expect(saved.objects).toMatchObject([{ src: "/dots.svg" }, {}]);
});

test("the newest of several loads wins, and nothing is reported before it is there", async ({ shared }) => {
  const page = await shared.open("canvas/editor.tsx");
  await page.route("**/slow.png", async (route) => {
    await new Promise((resolve) => {
      setTimeout(resolve, 300);
    });
    await route.abort();
  });
  const types = await page.evaluate(async (plain) => {
    const { editor } = window;
    editor.calls.length = 0;
    // Not awaited, so that the second `open` starts while this picture is still held back for 300
    // ms.
    const slow = editor.open({ objects: [{ ...plain, type: "image", src: "/slow.png" }] });
    // A change made during the load must not lead to a report, which is why the expected calls
    // contain no `onFabricDataChanged`.
    editor.scene.page.onFabricDataChanged();
    const fast = editor.open({ objects: [{ ...plain, type: "rect" }] });
    await Promise.all([slow, fast]);
    // Waits longer than the 300 ms of the slow picture, so a late result of the first load would
    // show up in the objects or in the log.
    await new Promise((resolve) => {
      setTimeout(resolve, 500);
    });
    return editor.scene.page.serializeJSONOnly().objects.map(({ type }) => type);
  }, PLAIN);
  expect(types).toEqual(["rect", "rect"]);
  // Two overlapping loads give one set of calls: the flag goes up once, and it comes down after
  // `onDeserialize`.
  expect(
    (await callsOf(page, "onDeserialize", "setDeserializing", "onFabricDataChanged")).map(([name, value]) => [
      name,
      value,
    ]),
  ).toEqual([
    ["setDeserializing", true],
    ["onDeserialize", null],
    ["setDeserializing", false],
  ]);
});

test("changes are reported once in a while, and at once when asked", async ({ shared }) => {
  const page = await shared.open("canvas/editor.tsx");
  const counts = await page.evaluate(async () => {
    const { editor } = window;
    const { scene } = editor;
    const reports = () => editor.calls.filter(([name]) => name === "onFabricDataChanged").length;
    const wait = (milliseconds: number) =>
      new Promise((resolve) => {
        setTimeout(resolve, milliseconds);
      });
    const seen = [];
    // Ten changes without a pause are still unreported right afterwards and make a single report
    // after the wait.
    for (let change = 0; change < 10; change++) scene.editing.updatePageSettings({ canDelete: true });
    seen.push(reports());
    await wait(250);
    seen.push(reports());
    // Nothing is waiting at this point, so the flush must not add a report.
    scene.page.flushThrottledChanges();
    seen.push(reports());
    // Behind the gate a change waits until the gate opens.
    const release = scene.gate.hold();
    scene.editing.updatePageSettings({});
    await wait(250);
    seen.push(reports());
    release();
    seen.push(reports());
    // What was reported last needs no loading.
    editor.render();
    // Counts loads instead of reports. The log isn't emptied in this test, so the one expected
    // call was there before this render.
    seen.push(editor.calls.filter(([name]) => name === "onDeserialize").length);
    // Late work mustn't report the page of a canvas that has gone.
    editor.close();
    scene.page.onFabricDataChanged();
    scene.page.flushThrottledChanges();
    seen.push(reports());
    return seen;
  });
  // In order: 0 right after the changes, 1 after the wait, 1 after the idle flush, 1 behind the
  // gate, 2 as soon as it opens, 1 load, and still 2 reports after closing.
  expect(counts).toEqual([0, 1, 1, 1, 2, 1, 2]);
});

test("a page that can't be read is told of, and is not taken for the old one", async ({ shared }) => {
  const page = await shared.open("canvas/editor.tsx");
  await page.evaluate(() => {
    const { editor } = window;
    editor.calls.length = 0;
    editor.set({ fabricData: undefined });
    const broken = { objects: "nothing" } as unknown as CanvasSceneData;
    // `objects` is a string where a list is needed, and the page arrives through `state` on a
    // render instead of through `open`.
    editor.state = { currentFabricData: () => broken } as typeof editor.state;
    editor.render();
  });
  await page.evaluate(() => {
    const { scene } = window.editor;
    // The canvas doesn't hold the page it was given, so a report now would pass off other content
    // as that page. Even a change that is flushed at once has to stay silent.
    scene.page.onFabricDataChanged();
    scene.page.flushThrottledChanges();
  });
  const calls = await callsOf(page, "onDeserialize", "setDeserializing", "onFabricDataChanged");
  // `setDeserializing` is absent too: the unreadable page is answered with `onDeserialize` alone,
  // and the loading flag is never raised.
  expect(calls.map(([name]) => name)).toEqual(["onDeserialize"]);
});
