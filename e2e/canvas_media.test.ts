/*
 * Checks what happens to pictures, videos, response frames, backgrounds and labels on the canvas,
 * from loading to what the page saves. Each test starts with open, which brings up the editor on a
 * free canvas of 800 by 600 and leaves two pictures on window. The tests then work on editor.scene
 * inside the page, hand plain values back and compare them outside. Pending changes have to be
 * flushed before editor.page is read or reopened. What the editor reports to its surroundings is
 * found in editor.calls, as pairs of name and data in the order they came.
 */
import type { DeviceOptions } from "./chromium";
import { expect, test, type SharedPages } from "./shared_pages";
import type { EditorWorkbench } from "./workbench/canvas/editor";

declare const window: Window & EditorWorkbench;

/**
 * A device that is passed replaces the default as a whole: a test that names only a user agent
 * doesn't ask for touch.
 */
const open = async (shared: SharedPages, device: DeviceOptions = { hasTouch: true }) => {
  const page = await shared.open("canvas/editor.tsx", device);
  await page.evaluate(() => {
    const { editor, fabric } = window;
    editor.set({
      drawingMode: "select",
      pen: { mode: "select", color: "#000000", size: null },
      freeCanvasDimensions: { x: 0, y: 0, width: 800, height: 600 },
    });
    // Without strokeWidth 0 fabric would draw its default outline of one pixel, and the picture
    // would be larger than the size asked for.
    const picture = (width: number, height: number, fill: string) =>
      new fabric.Rect({ width, height, fill, strokeWidth: 0 }).toDataURL();
    // Functions given to evaluate can't see the variables of the test, so the pictures become
    // globals of the page.
    Object.assign(window, { wide: picture(400, 100, "#00bb00"), tall: picture(100, 200, "#0000bb") });
  });
  return page;
};

/**
 * These two exist only in the browser, after open has run. Outside of evaluate the names compile,
 * but reading them throws.
 */
declare const wide: string;
declare const tall: string;

test("the first picture gives the page its shape, later ones take half of the view", async ({ shared }) => {
  const page = await open(shared);
  const sizes = await page.evaluate(async () => {
    const { scene } = window.editor;
    // Gives the ratio of the page's sides and the size of the newest picture in pixels of the
    // screen, which is its scaled size times the zoom.
    const measure = () => {
      const { width, height } = scene.view.viewport.getVirtualDimensions();
      const object = scene.canvas.getObjects("image").at(-1)!;
      const zoom = scene.canvas.getZoom();
      return [width / height, object.getScaledWidth() * zoom, object.getScaledHeight() * zoom].map(
        Math.round,
      );
    };
    await scene.adding.loadAssetData("image", wide);
    // The zoom is part of the measure, so the view is fitted to the page's new shape first.
    scene.view.fitViewportToBounds();
    const first = measure();
    await scene.adding.loadAssetData("image", tall, { setAsActiveObject: true });
    return [
      first,
      measure(),
      scene.selection.getActiveObject()?.type,
      scene.canvas.getObjects("image").length,
    ];
  });
  // The wide picture is 400 by 100, so the page gets the ratio 4 and the picture fills the 800
  // pixels of the view at a height of 200. The tall one, 100 by 200, gets half of the view's
  // height of 600, which makes it 150 by 300, and the ratio stays 4.
  expect(sizes).toEqual([[4, 800, 200], [4, 150, 300], "image", 2]);
});

test("a picture that can't be loaded, or comes when its page is gone, adds nothing", async ({ shared }) => {
  const page = await open(shared);
  const outcomes = await page.evaluate(async () => {
    const { editor } = window;
    // Turns success and failure into words. Both handlers are attached at once, so a load that
    // fails while something else is awaited isn't an unhandled rejection.
    const outcome = (work: Promise<unknown>) =>
      work.then(
        () => "added",
        () => "refused",
      );
    const count = () => editor.scene.canvas.getObjects().length;
    const before = count();
    const missing = await outcome(editor.scene.adding.loadAssetData("image", "http://localhost/gone.png"));
    // Not awaited on purpose: the load has to be under way still when the page is replaced two
    // lines below.
    const late = outcome(editor.scene.adding.loadAssetData("image", wide));
    // Read before anything is awaited, so this shows that the load reports itself as busy at the
    // moment it starts.
    const wasBusy = editor.calls.at(-1);
    await editor.open({ objects: [] });
    return [missing, await late, wasBusy, count() - before];
  });
  expect(outcomes).toEqual(["refused", "refused", ["setDeserializing", true], 0]);
});

test("a second copy of the same thing doesn't hide the first", async ({ shared }) => {
  const page = await open(shared);
  const [first, second] = await page.evaluate(async () => {
    const { scene } = window.editor;
    await scene.adding.loadAssetData("image", tall, { scale: 0.3 });
    // The first object on the canvas isn't the photo, hence the skipped place.
    const [, photo] = scene.canvas.getObjects();
    const copy = await scene.adding.addObjectFromClipboard(photo.toObject());
    return [photo, copy].map(({ left, top }) => [left, top]);
  });
  // A paste at the same spot would cover the original exactly; the copy is moved by 20 to the
  // right and 20 down.
  expect(second).toEqual([first[0] + 20, first[1] + 20]);
});

test("a video plays from its button only, and not while a recording runs", async ({ shared }) => {
  const page = await open(shared);
  await page.evaluate(async () => {
    const { scene } = window.editor;
    const metadata = { videoId: "v1", videoSrc: "/film.mp4", origin: "file_upload" };
    await scene.adding.loadAssetData("kivoraVideo", wide, { metadata, scale: 0.5 });
  });
  // Keeps two kinds of calls in their order, a playback as the id of its video and a refusal as
  // its name. Other calls become empty lists, which flatMap drops.
  const calls = () =>
    page.evaluate(() =>
      window.editor.calls.flatMap(([name, data]) =>
        name === "enterVideoPlayback"
          ? [(data as { videoId: string }).videoId]
          : name === "showVideoDisabledPill"
            ? [name]
            : [],
      ),
    );
  // The first press lands 150 pixels left of the button in the middle and must start nothing.
  await page.mouse.click(250, 300);
  expect(await calls()).toEqual([]);
  await page.mouse.click(400, 300);
  expect(await calls()).toEqual(["v1"]);
  const record = (isActive: boolean) =>
    page.evaluate((active) => {
      // The state has a method, and functions can't be handed over to the page. Only the flag
      // crosses, and the object is built on the other side.
      const newState = { isActive: () => active, _status: active ? "RECORDING" : "OFF" };
      window.dispatchEvent(new CustomEvent("canvas:recordingstate:changed", { detail: { newState } }));
    }, isActive);
  await record(true);
  await page.mouse.click(400, 300);
  await record(false);
  expect(await calls()).toEqual(["v1", "showVideoDisabledPill"]);

  // The late click of a finger would pause the player that has just opened under it.
  const clicks = await page.evaluateHandle(() => {
    const list: Event[] = [];
    document.addEventListener("click", (event) => list.push(event));
    return list;
  });
  await page.touchscreen.tap(400, 300);
  // The tap itself plays the video, yet no click may reach the document afterwards.
  expect(await calls()).toEqual(["v1", "showVideoDisabledPill", "v1"]);
  expect(await clicks.evaluate((list) => list.length)).toBe(0);
});

test("a response frame starts its tool, and comes back when its answer is deleted", async ({ shared }) => {
  const page = await open(shared);
  await page.evaluate(() => {
    const { editor, KivoraShortcut } = window;
    editor.scene.adding.addShape(new KivoraShortcut({ toolTypes: ["camera"] }), { x: 400, y: 300 });
  });
  // Its edge is for dragging.
  await page.mouse.click(280, 300);
  const count = () =>
    page.evaluate(() => window.editor.calls.filter(([name]) => name === "onStartTool").length);
  expect(await count()).toBe(0);
  await page.mouse.click(400, 300);
  expect(await count()).toBe(1);

  const frames = await page.evaluate(async () => {
    const { scene } = window.editor;
    const [frame] = scene.canvas.getObjects("kivoraShortcut");
    const photo = await scene.adding.loadAssetData("image", wide, { setAsActiveObject: true });
    // The frame is taken away and tells its tools and size, which the photo then carries as its
    // origin. Deleting the photo later rebuilds the frame from these fields.
    const { toolTypes, width, height } = scene.editing.removeShortcut(frame as never)!;
    photo.set({
      createdFromShortcutToolTypes: toolTypes,
      originalWidth: width,
      originalHeight: height,
      angle: 10,
    });
    scene.page.flushThrottledChanges();
    // The page is saved and opened again in between, so the fields must survive saving. The old
    // objects are replaced by this, which is why the photo is selected anew before it is deleted.
    await window.editor.open(structuredClone(window.editor.page));
    scene.selection.setMoveableObjectAsActive();
    scene.editing.deleteActiveObject();
    return scene.canvas.getObjects().map(({ type, width: w, height: h, angle }) => [type, w, h, angle]);
  });
  // The size 480 by 270 is that of the removed frame, while the angle of 10 comes from the photo:
  // the frame returns turned as its answer was.
  expect(frames).toEqual([
    ["rect", 1024, 1024, 0],
    ["kivoraShortcut", 480, 270, 10],
  ]);
});

test("backgrounds are saved with the page", async ({ shared }) => {
  const page = await open(shared);
  const saved = await page.evaluate(async () => {
    const { editor } = window;
    const { scene } = editor;
    // Draws at once, as a pending redraw would leave the old pixels, then reads one pixel near the
    // middle of the upper edge. The slice cuts off its alpha value.
    const colorAtTop = () => {
      scene.canvas.renderAll();
      return [...scene.canvas.getContext().getImageData(400, 2, 1, 1).data.slice(0, 3)];
    };
    const seen: unknown[] = [];
    await scene.editing.changeBackground("#ffee00", "color");
    seen.push(colorAtTop());
    await scene.editing.changeBackground(
      [
        { color: "#ff0000", offset: 0 },
        { color: "#0000ff", offset: 1 },
      ],
      "gradient",
    );
    seen.push(colorAtTop());
    await scene.editing.changeBackground(wide, "pattern");
    scene.page.flushThrottledChanges();
    // The way through JSON leaves only what text can hold, so the third colour comes from a
    // pattern that was rebuilt from its saved source.
    await editor.open(JSON.parse(JSON.stringify(editor.page)));
    seen.push(colorAtTop());
    const { background, backgroundColor } = scene.page.serializeJSONOnly();
    return [
      ...seen,
      (background as { source: string }).source === wide,
      JSON.stringify(background) === JSON.stringify(backgroundColor),
    ];
  });
  // The gradient runs from red to blue. Two pixels below the top of 600 it has gone about 0.4
  // percent of the way, and 255 times that is about 1: hence 254, 0, 1 and not pure red.
  expect(saved).toEqual([[255, 238, 0], [254, 0, 1], [0, 187, 0], true, true]);
});

test("the background that was chosen last stays, however long an earlier one takes", async ({ shared }) => {
  const page = await open(shared);
  const background = await page.evaluate(async () => {
    const { scene } = window.editor;
    // Started first and awaited last. When the page is read the slow pattern has finished too, and
    // has had its chance to overwrite the colour.
    const slow = scene.editing.changeBackground(wide, "pattern");
    await scene.editing.changeBackground("#ffee00", "color");
    await slow;
    return scene.page.serializeJSONOnly().background;
  });
  expect(background).toBe("#ffee00");
});

test.for(["bounce", "fadeIn"] as const)(
  "a picture that comes with a %s is saved as it ends",
  async (animation, { shared }) => {
    const page = await open(shared);
    const looks = await page.evaluate(async (name) => {
      const { editor } = window;
      const { scene } = editor;
      // Only pictures have a src, so the filter leaves out the other objects of the page.
      const look = () =>
        editor.page.objects.filter(({ src }) => src).map(({ opacity, scaleX }) => [opacity, scaleX]);
      await scene.adding.loadAssetData("image", tall, { animation: name });
      scene.page.flushThrottledChanges();
      return [look(), [[1, scene.canvas.getObjects("image")[0].scaleX]]];
    }, animation);
    expect(looks[0]).toEqual(looks[1]);
    // The picture is 200 high, and 200 times 5.12 is 1024. A value caught in the middle of the
    // animation would show a smaller scale or an opacity below 1.
    expect(looks[0]).toEqual([[1, expect.closeTo(5.12, 1)]]);
  },
);

// In the first case the word is cut in two by the picture's arrival; in the second it is complete
// and nothing is typed afterwards, so the words from before must be enough.
test.for([
  ["Ro", "ots"],
  ["Roots", ""],
])(
  "a text that a phone's keyboard has lifted goes on, and back above the picture that came after '%s'",
  async ([before, after], { shared }) => {
    const page = await open(shared, { userAgent: "Mozilla/5.0 KivoraIOSWebview" });
    const seen = await page.evaluate(
      async (words) => {
        const { editor } = window;
        const { scene } = editor;
        const moveKeyboard = (keyboardHeight: number) =>
          nativeBridgeMessageHandler.broadcast("keyboard", { type: "keyboardHeightChanged", keyboardHeight });
        const label = scene.adding.addLabel({ x: 400, y: 500 });
        // Taken before the keyboard moves, as the place to which the label has to return.
        const { top } = label;
        moveKeyboard(300);
        const isLifted = label.top < top;
        // Types into whatever has the focus, so it also depends on the label being in editing mode
        // since it was added.
        document.execCommand("insertText", false, words[0]);
        const onReady = () => scene.page.tellWords();
        await scene.adding.loadAssetData("image", tall, { setAsActiveObject: true, onReady });
        scene.page.flushThrottledChanges();
        if (words[1]) document.execCommand("insertText", false, words[1]);
        moveKeyboard(0);
        scene.page.flushThrottledChanges();
        // The last object of the page is the topmost. If the picture had stayed above the label,
        // its text would be missing here.
        const saved = editor.page.objects.at(-1)!;
        // The label must be back exactly, and the saved place must be the one without the lift,
        // apart from rounding.
        return [isLifted, saved.text, label.top === top, Math.round(saved.top! - top)];
      },
      [before, after] as const,
    );
    expect(seen).toEqual([true, "Roots", true, 0]);
  },
);

test("a locked picture that fills the page can be turned, and keys nudge what is selected", async ({
  shared,
}) => {
  const page = await open(shared);
  const size = () =>
    page.evaluate(() => {
      const { angle, left } = window.editor.scene.selection.getActiveObject()!;
      const { width, height } = window.editor.scene.view.viewport.getVirtualDimensions();
      return [angle, left, width > height];
    });
  await page.evaluate(async () => {
    const { scene } = window.editor;
    await scene.adding.loadAssetData("image", wide, { setAsActiveObject: true });
    scene.view.fitViewportToBounds();
  });
  await page.keyboard.press("Shift+ArrowRight");
  expect(await size()).toEqual([0, 5, true]);
  // Undoes the nudge of 5, so that the picture fills the page again before it is locked.
  await page.keyboard.press("Shift+ArrowLeft");
  await page.evaluate(() => {
    const { editor, ObjectLocking } = window;
    ObjectLocking.setLockStatusForObject(editor.scene.selection.getActiveObject()!, "locked");
    editor.scene.view.touch();
  });
  await page.click("[data-testid=':rotate-background-image']");
  // One press turns the picture by a quarter to the left, and the page turns with it: it was wider
  // than high and is now higher than wide.
  expect(await size()).toEqual([-90, 0, false]);
});

test("the buttons of a worksheet's picture stand in the corner, unless its lines or the map are there", async ({
  shared,
}) => {
  const upright = { width: 300, height: 400 };
  // Fitted into 800 by 600, the upright picture becomes 450 by 600 and leaves 175 pixels free on
  // each side, while 400 by 300 fills the view and leaves no room. In a view of 600 by 800 the
  // same picture is 450 high, and there is room again above and below.
  const cases: [picture: { width: number; height: number }, inputs: object, isInCorner: boolean][] = [
    [upright, { isWorksheet: true }, true],
    [{ width: 400, height: 300 }, { isWorksheet: true }, false],
    [{ width: 400, height: 300 }, { isWorksheet: true, dimensions: { width: 600, height: 800 } }, true],
    [upright, { isWorksheet: true, isMapShown: true }, false],
    [upright, {}, false],
  ];
  for (const [picture, inputs, isInCorner] of cases) {
    const page = await open(shared);
    await page.evaluate(
      async ([size, given]) => {
        const { editor, fabric, ObjectLocking } = window;
        // The spread comes last, so a case with its own dimensions overrides the usual 800 by 600.
        // The view is resized afterwards to take them over.
        editor.set({ dimensions: { width: 800, height: 600 }, ...given });
        editor.scene.view.resize();
        const source = new fabric.Rect({ ...size, fill: "#eeeeee", strokeWidth: 0 }).toDataURL();
        await editor.scene.adding.loadAssetData("image", source, { setAsActiveObject: true });
        editor.scene.view.fitViewportToBounds();
        ObjectLocking.setLockStatusForObject(editor.scene.selection.getActiveObject()!, "locked");
        editor.scene.view.touch();
      },
      [picture, inputs] as const,
    );
    const isAtEdge = async (button: string) => (await page.getByTestId(button).boundingBox())!.x < 10;
    const places = async () => [
      await isAtEdge(":rotate-background-image"),
      await isAtEdge(":context-menu-collapsed"),
    ];
    // Picture and inputs stand on both sides only so that a failure tells which case it was.
    expect([picture, inputs, await places()]).toEqual([picture, inputs, [isInCorner, isInCorner]]);
    if (!isInCorner) continue;
    // Whoever has turned it by mistake presses on, until it stands as before.
    await page.getByTestId(":rotate-background-image").click();
    // Turned, the upright sheet lies as 400 by 300 and fills the view like the second case. The
    // buttons still stay where the finger is.
    expect([picture, inputs, await places()]).toEqual([picture, inputs, [true, true]]);
  }
});

test("zooming shows the selected object larger, and the picture of the page stays whole", async ({
  shared,
}) => {
  const page = await open(shared);
  const seen = await page.evaluate(async () => {
    const { scene } = window.editor;
    await scene.adding.loadAssetData("image", tall, { scale: 0.2, setAsActiveObject: true });
    const before = scene.page.serialize();
    // Listens before the zoom changes, or the event could pass unheard and the await below would
    // hang.
    const thumbnail = new Promise<CustomEvent>((resolve) => {
      window.addEventListener("drawing:thumbnail:changed", (event) => resolve(event as CustomEvent), {
        once: true,
      });
    });
    scene.view.zoomIn();
    const zoomed = scene.canvas.getZoom() / before.scale;
    const after = scene.page.serialize();
    const { cropped } = (await thumbnail).detail as { cropped: { loadImage(): Promise<HTMLImageElement> } };
    const { width, height } = await cropped.loadImage();
    return [zoomed, before.canvasData === after.canvasData, before.width, before.height, width, height];
  });
  // The zoom grows by half, but the saved data stays the same. The thumbnail of 320 by 240 has the
  // page's ratio of 4 to 3, each side being 0.4 of 800 by 600.
  expect(seen).toEqual([1.5, true, 800, 600, 320, 240]);
});
