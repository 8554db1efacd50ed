import sharp from "sharp";
import type { CanvasSceneData } from "../src/canvas";
import type { PageUploadData, RecoveredAutosaveData } from "../src/creative_tools/host";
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
import { expect, test } from "./served_piece";

const typesOn = (page: unknown) =>
  (page as PageUploadData).fabricData.objects
    .filter(({ kivoraImplicitBounds }) => !kivoraImplicitBounds)
    .map(({ type }) => type);

test("interrupted work goes on at the page where it was", async ({ pieces }) => {
  const page = await openEditor(pieces);
  await page.evaluate(() =>
    editorHost.open({
      autosaveDrawing: (pageData, compositeImageURLs, compositeImageScaleMappings, currentPageId) =>
        Object.assign(window, {
          kept: { pageData, compositeImageURLs, compositeImageScaleMappings, currentPageId },
        }),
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
  const kept = await page.waitForFunction(() => {
    const text = JSON.stringify((window as { kept?: unknown }).kept);
    return text.includes("Half a word") && text;
  });
  const recoveredAutosaveData = JSON.parse((await kept.jsonValue()) as string) as RecoveredAutosaveData;
  await page.close();

  const later = await openEditor(pieces, { recoveredAutosaveData });
  // A page with something to move opens with the hand.
  await press(later, ":pen-tool");
  await stroke(later, [300, 500], [500, 500]);
  const { pages, sortedPageIds } = await finish(later);
  expect(sortedPageIds.map((pageId) => typesOn(pages[pageId]))).toEqual([["group"], ["textbox", "group"]]);
});

test("a picture that didn't load comes with the network, and what was drawn meanwhile stays", async ({
  pieces,
}) => {
  const page = await openEditor(pieces);
  const picture = { width: 600, height: 400, channels: 3, background: "#3a7" } as const;
  await addPhoto(page, await sharp({ create: picture }).png().toBuffer(), "image/png");
  await page.getByTestId(":hand-tool").waitFor();
  const item = await storePost(pieces, await finish(page));
  const { objects } = item.pages!.objects[0].canvas_json as CanvasSceneData;
  const photo = objects.find(({ type }) => type === "image")!.src!;

  await page.route(photo, (route) => route.abort());
  await show(page, { reactCanvasItem: { ...item, comments: [] } });
  await press(page, ":pen-tool");
  await stroke(page, [300, 300], [500, 300]);
  await page.unroute(photo);
  await page.context().setOffline(true);
  await page.getByText("You're offline. Trying to reconnect.").waitFor();
  const comes = page.waitForResponse(photo);
  await page.context().setOffline(false);
  await comes;
  await waitForPage(page);
  const { pages, sortedPageIds } = await finish(page);
  expect(typesOn(pages[sortedPageIds[0]])).toEqual(["image", "group"]);
});
