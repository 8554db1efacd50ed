import type { Page } from "playwright-core";
import sharp from "sharp";
import type { PageUploadData } from "../src/creative_tools/host";
import {
  addPhoto,
  finish,
  openEditor,
  press,
  show,
  storePost,
  stroke,
  waitForPage,
} from "./creative_tools_page";
import { finishRecording, recordASecond } from "./recording";
import { expect, test } from "./served_piece";
import { tapTwice } from "./fast_presses";

const photo = (color: string, width = 2400, height = 1600) =>
  sharp({ create: { width, height, channels: 3, background: color } })
    .jpeg()
    .toBuffer();

const typesOn = ({ fabricData }: PageUploadData) =>
  fabricData.objects.filter(({ kivoraImplicitBounds }) => !kivoraImplicitBounds).map(({ type }) => type);

/** The colour of a picture at a point given as shares of its sides. */
async function colorOf(dataUrl: string, x: number, y: number): Promise<number[]> {
  const picture = sharp(Buffer.from(dataUrl.split(",")[1], "base64"));
  const { width, height } = await picture.metadata();
  const area = { left: Math.floor(x * width), top: Math.floor(y * height), width: 1, height: 1 };
  return [...(await picture.extract(area).raw().toBuffer())];
}

const near = (color: number[]) => color.map((value) => expect.closeTo(value, -1.3));

async function recordCaption(page: Page, words: string): Promise<void> {
  await press(page, ":add-caption");
  await press(page, ":add-voice-caption");
  await recordASecond(page);
  await finishRecording(page);
  await page.getByTestId(":add-text-caption").fill(words);
  await page.mouse.click(500, 150);
  await page.getByTestId(":add-text-caption").waitFor({ state: "hidden" });
}

test("a drawing with a photo, words, a voice and a second page is the same when the post is opened again", async ({
  pieces,
}) => {
  const page = await openEditor(pieces);
  await stroke(page, [200, 200], [300, 250]);
  await addPhoto(page, await photo("#e8a33d"));
  await page.getByTestId(":hand-tool").waitFor();
  await press(page, ":label-button");
  await page.keyboard.type("Day 1");
  await recordCaption(page, "My plant");
  await press(page, ":view-multipage-nav");
  await press(page, ":add-page");
  await page.getByLabel("View Page 2").waitFor();
  await waitForPage(page);
  await stroke(page, [300, 500], [500, 400]);
  // At once: the canvas hasn't told of the stroke yet.
  const post = await finish(page);

  const [first, second] = post.sortedPageIds.map((pageId) => post.pages[pageId] as PageUploadData);
  expect([typesOn(first), typesOn(second)]).toEqual([["group", "image", "textbox"], ["group"]]);
  expect(first.fabricData.objects.find(({ type }) => type === "image")).toMatchObject({
    width: 2048,
    src_S3id: expect.stringMatching(/\.jpg$/),
  });
  expect(first.captionData).toMatchObject({ text: "My plant", audioId: expect.stringMatching(/\.mp3$/) });
  expect(first.captionData.audioCaptionDuration).toBeGreaterThan(0.5);
  expect(await colorOf(first.compositeImageDataUrl!, 0.5, 0.6)).toEqual(near([232, 163, 61]));

  const item = await storePost(pieces, post);
  await page.evaluate(() => editorHost.close());
  const edited = { ...item, comments: [] };
  await show(page, { editedItem: edited });
  await page.getByTestId(":add-caption").click();
  await page.getByTestId(":delete-audio-caption").waitFor();
  await expect.poll(() => page.getByTestId(":add-text-caption").inputValue()).toBe("My plant");
  await page.mouse.click(500, 150);
  const untouched = await finish(page);
  expect(Object.values(untouched.pages)).toEqual([{ action: "keep" }, { action: "keep" }]);
});

test("of a stored post only new and changed pages go up", async ({ pieces }) => {
  const page = await openEditor(pieces);
  await press(page, ":view-multipage-nav");
  for (let number = 2; number <= 3; number++) {
    await press(page, ":add-page");
    await page.getByLabel(`View Page ${number}`).waitFor();
    await waitForPage(page);
  }
  const first = await finish(page);
  const item = await storePost(pieces, first);

  await show(page, { editedItem: { ...item, comments: [] } });
  await page.getByLabel("View Page 2").click();
  await waitForPage(page);
  await stroke(page, [300, 300], [500, 400]);
  await page.getByLabel("View Page 3").click();
  await press(page, ":page-actions");
  await press(page, ":page-delete-button");
  await page.getByRole("button", { name: "Delete", exact: true }).click();
  await page.getByLabel("View Page 3").waitFor({ state: "detached" });
  await press(page, ":add-page");
  await page.getByLabel("View Page 3").waitFor();
  await waitForPage(page);

  const post = await finish(page);
  const [kept, changed, deleted] = first.sortedPageIds;
  expect(post.deletedPages).toEqual([deleted]);
  expect(post.sortedPageIds).toEqual([kept, changed, expect.not.stringMatching(deleted)]);
  expect(post.sortedPageIds.map((pageId) => post.pages[pageId].action)).toEqual(["keep", "update", "update"]);
  const stored = await storePost(pieces, post, item);
  expect(stored.pages!.objects.map(({ item_page_id }) => item_page_id)).toEqual(post.sortedPageIds);
});

test("a second tap never reaches what the first has uncovered", async ({ pieces }) => {
  const page = await openEditor(pieces, {}, { hasTouch: true });
  await press(page, ":pen-tool");
  await tapTwice(page.getByTestId(":large-pen"));
  await press(page, ":eraser-tool");
  await press(page, ":eraser-tool");
  await tapTwice(page.getByText("Erase Drawing"));
  await press(page, ":label-button");
  await page.keyboard.type("Day 1");
  await page.keyboard.press("Escape");
  await press(page, ":context-menu-collapsed");
  await tapTwice(page.getByText("Duplicate"));
  const { sortedPageIds, pages } = await finish(page);
  expect(typesOn(pages[sortedPageIds[0]] as PageUploadData)).toEqual(["textbox", "textbox"]);
});

test("only who changes somebody else's post is asked before all drawing goes", async ({ pieces }) => {
  const page = await openEditor(pieces);
  const question = page.getByRole("dialog", { name: "Delete all drawing?" });
  for (const isByOthers of [true, false]) {
    const objects = [{ item_page_id: "item_page.1", canvas_json: { objects: [] } }];
    const editedItem = { item_id: "item.1", isByOthers, pages: { objects } };
    await show(page, { editedItem, isChange: true });
    await press(page, ":pen-tool");
    await stroke(page, [300, 300], [500, 400]);
    await press(page, ":eraser-tool");
    await press(page, ":eraser-tool");
    await page.getByText("Erase Drawing").click();
    if (isByOthers) await question.getByRole("button", { name: "Delete" }).click();
    await page.getByRole("dialog").waitFor({ state: "detached" });
    expect(typesOn((await finish(page)).pages["item_page.1"] as PageUploadData)).toEqual([]);
  }
});

test("words go up in their own font, even if its file came late", async ({ pieces }) => {
  const place = { left: 0, top: 0, width: 900, originX: "center", originY: "center" };
  const words = { type: "textbox", text: "Roots", fontFamily: "Bangers", fontSize: 200, ...place };
  const fabricData = { backgroundColor: "#ffffff", objects: [words] };
  const recoveredAutosaveData = { pageData: [{ id: "item_page.1", fabricData }] };
  const pictureOn = async (page: Page) => {
    const { pages, sortedPageIds } = await finish(page);
    return (pages[sortedPageIds[0]] as PageUploadData).compositeImageDataUrl;
  };
  const screenOf = (page: Page) => page.evaluate(() => document.querySelector("canvas")!.toDataURL());
  const other = await openEditor(pieces, { recoveredAutosaveData });
  const page = await openEditor(pieces);
  await page.route(/bangers/, (route) => route.abort());
  await show(page, { recoveredAutosaveData });
  await page.unroute(/bangers/);
  await expect.poll(() => screenOf(page)).toBe(await screenOf(other));
  expect(await pictureOn(page)).toBe(await pictureOn(other));
});

test("of an upright screen only the page goes up, with its links in their places and all that glows", async ({
  pieces,
}) => {
  const middle = { left: 0, top: 0, originX: "center", originY: "center" };
  const area = { type: "rect", kivoraImplicitBounds: true, opacity: 0, ...middle, width: 1024, height: 1024 };
  const kivoraLink = { type: "external", destination: "https://beans.test" };
  const link = {
    ...middle,
    type: "rect",
    kivoraLink,
    fill: "#e8a33d",
    left: 400,
    top: 480,
    width: 200,
    height: 60,
  };
  const shadow = { color: "#e8a33d", blur: 40 };
  const stroke = {
    ...middle,
    type: "path",
    path: "M 0 0 L 200 0",
    top: 500,
    stroke: "#ffffff",
    strokeWidth: 20,
    shadow,
  };
  // Only the first page is ever on screen. The last has the shape that a teacher has given it.
  const pageData = [
    { objects: [area, link] },
    { objects: [area, link, stroke] },
    {
      objects: [
        { ...area, width: 1366, height: 600 },
        { ...link, top: 200 },
      ],
      kivoraPageSettings: { fixedAspectRatio: 4 / 3 },
    },
  ].map((page, index) => ({
    id: `item_page.${index}`,
    fabricData: { backgroundColor: "#ffffff", ...page },
  }));
  const shapes = async (page: Page) => {
    const { pages, sortedPageIds } = await finish(page);
    return Promise.all(
      sortedPageIds.map(async (pageId) => {
        const { width, height, compositeImageMap, compositeImageDataUrl } = pages[pageId] as PageUploadData;
        const { tl, br } = compositeImageMap[0].coords;
        const [x, y] = [(tl.x + br.x) / 2 / width, (tl.y + br.y) / 2 / height];
        expect(await colorOf(compositeImageDataUrl!, x, y)).toEqual(near([232, 163, 61]));
        return height / width;
      }),
    );
  };
  const recoveredAutosaveData = { pageData };
  const phone = { viewport: { width: 390, height: 844 } };
  const page = await openEditor(pieces, { recoveredAutosaveData }, phone);
  const asHigh = [1, 1.14, 0.75].map((share) => expect.closeTo(share, 2));
  expect(await shapes(page)).toEqual(asHigh);
});
