/*
 * Checks that work survives a closed tab, a lost connection or a picture that failed to load.
 * Several tests open the editor with an `autosaveDrawing` of their own that puts what the host is
 * given on `window`, where the test waits for it, since an autosave comes in its own time. What
 * was kept, or made up in the same form, can then go into a new editor as `recoveredAutosaveData`.
 * The network tests block single addresses or take the whole browser context offline, and the
 * order of those steps decides what they prove.
 */
import sharp from "sharp";
import type { CanvasSceneData } from "../src/canvas";
import type { PageUploadData, RecoveredAutosaveData } from "../src/creative_tools/host";
import {
  addPhoto,
  expect,
  finish,
  openEditor,
  press,
  show,
  storePost,
  stroke,
  test,
  waitForPage,
} from "./creative_tools_page";
import { pass } from "./post_page";
import { finishRecording } from "./recording";

/**
 * Gives the types in stored order, without the objects that only mark implicit bounds, so that a
 * test can name just what somebody put on the page.
 */
const typesOn = (page: unknown) =>
  (page as PageUploadData).fabricData.objects
    .filter(({ kivoraImplicitBounds }) => !kivoraImplicitBounds)
    .map(({ type }) => type);

test("interrupted work goes on at the page where it was", async ({ editor }) => {
  const page = await editor.open();
  await page.evaluate(() =>
    editorHost.open({
      // The autosave calls the list `pages`, but recovery expects it as `pageData`. The rest is
      // passed on unchanged.
      autosaveDrawing: ({ pages: pageData, ...kept }) =>
        Object.assign(window, { kept: { ...kept, pageData } }),
    }),
  );
  await waitForPage(page);
  await stroke(page, [300, 300], [500, 300]);
  await press(page, ":view-multipage-nav");
  await press(page, ":add-page");
  await page.getByLabel("View Page 2").waitFor();
  await waitForPage(page);
  await press(page, ":label-button");
  await page.keyboard.type("Half a word");
  // Answers with the JSON itself once it holds the words, so the test goes on with the very state
  // that passed and not with a later one.
  const kept = await page.waitForFunction(() => {
    const text = JSON.stringify((window as { kept?: unknown }).kept);
    return text.includes("Half a word") && text;
  });
  const recoveredAutosaveData = JSON.parse((await kept.jsonValue()) as string) as RecoveredAutosaveData;
  await page.close();

  const later = await editor.open({ recoveredAutosaveData });
  // A page with something to move opens with the hand.
  await press(later, ":pen-tool");
  await stroke(later, [300, 500], [500, 500]);
  const { pages, sortedPageIds } = await finish(later);
  // The new stroke lies after the text on page 2. Had the editor opened at page 1, that page would
  // hold the stroke and page 2 the text alone.
  expect(sortedPageIds.map((pageId) => typesOn(pages[pageId]))).toEqual([["group"], ["textbox", "group"]]);
});

test("what describes an object to those who can't see it is kept while it is written", async ({ editor }) => {
  const page = await editor.open();
  await page.evaluate(() =>
    editorHost.open({ autosaveDrawing: ({ pages }) => Object.assign(window, { kept: pages }) }),
  );
  await waitForPage(page);
  await press(page, ":label-button");
  await page.keyboard.type("Bean");
  await page.keyboard.press("Escape");
  await press(page, ":context-menu-collapsed");
  await press(page, ":show-accessibility-settings");
  await page.getByTestId(":alt-text-input-field").fill("A green bean");
  // Nothing closes the settings or finishes the post first: the description has to reach the
  // autosave while its field is still open.
  await page.waitForFunction(() =>
    JSON.stringify((window as { kept?: unknown }).kept).includes("A green bean"),
  );
});

test("what was written and spoken in a caption panel that is still open comes back", async ({ editor }) => {
  const page = await editor.open();
  await page.evaluate(() =>
    editorHost.open({
      autosaveDrawing: ({ pages: [first] }) => {
        const { audioUrl } = (first.captionData.audio ?? {}) as { audioUrl?: string };
        // The host can keep a voice once it is in the storage.
        const isStored = Boolean(audioUrl && editorHost.assetUploader.getSignedURLs()[audioUrl]);
        // `voice` is noted apart from `kept`, so that the test can wait for an address while the
        // recording still runs, before it asks whether the sound is stored.
        Object.assign(window, { kept: { text: first.captionData.text, isStored }, voice: audioUrl });
      },
    }),
  );
  await waitForPage(page);
  await press(page, ":add-caption");
  await press(page, ":add-voice-caption");
  // The tab may be closed while somebody still speaks.
  await page.waitForFunction(() => "voice" in window && window.voice);
  await finishRecording(page);
  await page.getByTestId(":add-text-caption").fill("My plant");
  await expect
    .poll(() => page.evaluate(() => (window as { kept?: unknown }).kept))
    .toEqual({ text: "My plant", isStored: true });
});

test("all pages that come back show what is on them, though their pictures went with the old tab", async ({
  editor,
}) => {
  const src = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" width="600" height="800"/>')}`;
  // The pages carry objects but no finished picture of themselves. The picture on them is a data
  // URL, so it needs neither a server nor the old tab.
  const pageData = [1, 2, 3].map((number) => ({
    id: `item_page.${crypto.randomUUID().slice(0, -1)}${number}`,
    fabricData: {
      backgroundColor: "#ffffff",
      objects: [{ type: "image", src, width: 600, height: 800, originX: "center", originY: "center" }],
    },
  }));
  const page = await editor.open({ recoveredAutosaveData: { pageData } });
  await expect.poll(() => page.getByTestId(":select-page").locator("img").count()).toBe(3);
});

test("a picture that didn't load comes with the network, and what was drawn meanwhile stays", async ({
  editor,
  servedPieces,
}) => {
  const page = await editor.open();
  const picture = { width: 600, height: 400, channels: 3, background: "#3a7" } as const;
  await addPhoto(page, await sharp({ create: picture }).png().toBuffer(), "image/png");
  await page.getByTestId(":hand-tool").waitFor();
  const item = await storePost(servedPieces, await finish(page));
  const { objects } = item.pages!.objects[0].canvas_json as CanvasSceneData;
  const photo = objects.find(({ type }) => type === "image")!.src!;

  // From here on the photo's address fails, so the post opens without its picture and the stroke
  // is drawn while it is missing.
  await page.route(photo, (route) => route.abort());
  await show(page, { editedItem: { ...item, comments: [] } });
  await press(page, ":pen-tool");
  await stroke(page, [300, 300], [500, 300]);
  // The block has to go before the connection returns, or the new attempt would fail as well.
  await page.unroute(photo);
  await page.context().setOffline(true);
  await page.getByText("You're offline. Trying to reconnect.").waitFor();
  // The wait starts before the browser is online again, because a response that came earlier would
  // go unnoticed.
  const comes = page.waitForResponse(photo);
  await page.context().setOffline(false);
  await comes;
  await waitForPage(page);
  const { pages, sortedPageIds } = await finish(page);
  expect(typesOn(pages[sortedPageIds[0]])).toEqual(["image", "group"]);
});

test("tools show what they are also when the connection has gone", async ({ pieces }) => {
  const page = await openEditor(pieces, {}, { fetchesAhead: true });
  await page.waitForResponse(/\/images\/icons\/video/);
  // Going offline sooner could cut off pictures that are still being fetched ahead.
  await page.waitForLoadState("networkidle");
  await page.context().setOffline(true);
  await press(page, ":add-photo-menu");
  const picture = page.getByTestId(":add-video").locator("img");
  // An image that failed to load has a `naturalWidth` of 0, even though its element is there.
  await expect
    .poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth))
    .toBeGreaterThan(0);
});

test("two fingers never enlarge the browser's own page, from which nothing would lead back", async ({
  pieces,
}) => {
  const page = await openEditor(pieces, {}, { hasTouch: true, isMobile: true });
  await press(page, ":more-options-menu");
  await press(page, ":show-background-picker");
  // Playwright's own touchscreen only taps, so two moving fingers have to be sent through the
  // DevTools protocol.
  const devTools = await page.context().newCDPSession(page);
  const touch = (type: "touchStart" | "touchMove" | "touchEnd", ...x: number[]) =>
    devTools.send("Input.dispatchTouchEvent", { type, touchPoints: x.map((left) => ({ x: left, y: 600 })) });
  await touch("touchStart", 450, 550);
  // The fingers start 100 pixels apart, at 450 and 550, and end at 270 and 730, which is 460
  // apart: a clear gesture for enlarging.
  for (let way = 20; way < 200; way += 20) await touch("touchMove", 450 - way, 550 + way);
  await touch("touchEnd");
  await pass(page, 200);
  await expect.poll(() => page.evaluate(() => visualViewport!.scale)).toBe(1);
});
