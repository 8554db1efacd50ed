import type { Page, Route } from "playwright-core";
import sharp from "sharp";
import { Deferred } from "../src/core/utils/deferred";
import { type SharedEditor, addPhoto, expect, press, stroke, test } from "./creative_tools_page";
import { pass } from "./post_page";

const GRANT = "**/api/item/request_asset_upload*";
const UPLOAD = "**/upload/**";

const picture = await sharp({ create: { width: 60, height: 40, channels: 3, background: "#3a7" } })
  .png()
  .toBuffer();

const handOvers = (page: Page) =>
  page.evaluate(() => editorHost.calls.filter(([name]) => name === "onDone").length);

/** A photo whose upload meets what `answer` does to its requests. */
async function openWithPhoto(
  editor: SharedEditor,
  address: string,
  answer: (route: Route) => Promise<void>,
): Promise<Page> {
  const page = await editor.open();
  await page.route(address, answer);
  await addPhoto(page, picture, "image/png");
  await page.getByTestId(":hand-tool").waitFor();
  return page;
}

const ok = (page: Page) => page.getByRole("button", { name: "OK" }).click();

test("a photo that didn't go up goes with the next try", async ({ editor }) => {
  let isBroken = true;
  const page = await openWithPhoto(editor, UPLOAD, (route) => (isBroken ? route.abort() : route.continue()));
  await expect
    .poll(() => page.evaluate(() => editorHost.assetUploader.getFailedUploadTasks().length))
    .toBe(1);
  await press(page, ":green-check");
  const question = page.getByRole("dialog", { name: "Upload Failed" });
  await question.getByRole("button", { name: "Cancel" }).click();
  await page.getByText("One of your photos or videos failed to upload.").waitFor();
  await ok(page);
  expect(await handOvers(page)).toBe(0);

  // Who has read that and presses again wants just that.
  isBroken = false;
  await press(page, ":green-check");
  await expect.poll(() => handOvers(page)).toBe(1);
});

test("a photo that can't go up holds nothing up once it is off the page", async ({ editor }) => {
  const page = await openWithPhoto(editor, UPLOAD, (route) => route.abort());
  await expect
    .poll(() => page.evaluate(() => editorHost.assetUploader.getFailedUploadTasks().length))
    .toBe(1);
  await page.keyboard.press("Delete");
  await press(page, ":pen-tool");
  await stroke(page, [300, 300], [500, 300]);
  await press(page, ":green-check");
  await expect.poll(() => handOvers(page)).toBe(1);
});

test("a photo whose upload hasn't begun keeps the post open", async ({ editor }) => {
  let letGo = () => {};
  const isFree = new Promise<void>((resolve) => (letGo = resolve));
  const page = await openWithPhoto(editor, GRANT, async (route) => {
    await isFree;
    await route.continue();
  });
  await press(page, ":green-check");
  await page.getByText("We're uploading your post, this can take a few minutes.").waitFor();
  letGo();
  await ok(page);
  await expect
    .poll(() => page.evaluate(() => Object.keys(editorHost.assetUploader.getSignedURLs()).length))
    .toBe(1);
  await press(page, ":green-check");
  await expect.poll(() => handOvers(page)).toBe(1);
});

test("a long upload shows how far it is, and can be cancelled", async ({ editor }) => {
  const mayGo = new Deferred();
  const page = await editor.open();
  await page.evaluate(() => (editorHost.featureFlags["cancellable-progress-dialog-cancel-visible"] = true));
  await page.evaluate(() => editorHost.open());
  await page.route(UPLOAD, async (route) => {
    await mayGo.promise;
    await route.continue().catch(() => {});
  });
  await addPhoto(page, picture, "image/png");
  await expect
    .poll(() => page.evaluate(() => Boolean(editorHost.assetUploader.getActiveUploads()[0])))
    .toBe(true);
  await press(page, ":green-check");
  const progress = page.getByRole("dialog", { name: "Uploading..." });
  await progress.getByText("% Completed").waitFor();
  await progress.getByRole("button", { name: "Cancel" }).click();
  await progress.waitFor({ state: "detached" });
  expect([await page.getByRole("dialog").count(), await handOvers(page)]).toEqual([0, 0]);

  mayGo.resolve();
  await press(page, ":green-check");
  await expect.poll(() => handOvers(page)).toBe(1);
});

test("offline the post waits, and is whole when the network is back", async ({ editor }) => {
  const page = await editor.open();
  await page.context().setOffline(true);
  await page.getByText("You're offline. Trying to reconnect.").waitFor();
  await addPhoto(page, picture, "image/png");
  await page.getByTestId(":hand-tool").waitFor();
  await press(page, ":green-check");
  await page.getByRole("dialog", { name: "No Internet Connection" }).waitFor();
  await ok(page);
  await page.context().setOffline(false);
  await expect
    .poll(() => page.evaluate(() => Object.keys(editorHost.assetUploader.getSignedURLs()).length))
    .toBe(1);
  await press(page, ":green-check");
  await expect.poll(() => handOvers(page)).toBe(1);
});

test("Done is done once, however often it is pressed, and not without the host's consent", async ({
  editor,
}) => {
  const page = await editor.open();
  await stroke(page, [300, 300], [500, 300]);
  await page.getByTestId(":green-check").dblclick();
  await expect.poll(() => handOvers(page)).toBe(1);
  await pass(page, 300);
  await expect.poll(() => handOvers(page)).toBe(1);
  await page.evaluate(() => editorHost.open({ validateItem: async () => false }));
  await press(page, ":green-check");
  await pass(page, 300);
  await expect.poll(() => handOvers(page)).toBe(1);
});

test("leaving asks when work would be lost", async ({ editor }) => {
  const page = await editor.open();
  const exits = () => page.evaluate(() => editorHost.calls.filter(([name]) => name === "onExit"));
  await press(page, ":exit-button");
  await expect.poll(exits).toEqual([["onExit", true]]);
  await press(page, ":label-button");
  await page.keyboard.type("Bean");
  await expect.poll(() => page.evaluate(() => editorHost.isEmpty!())).toBe(false);
  await page.keyboard.press("Control+z");
  // At once: the canvas hasn't told of the stroke yet.
  await stroke(page, [300, 300], [500, 300]);
  await press(page, ":exit-button");
  const question = page.getByRole("dialog", { name: "Delete 1 Page?" });
  await question.getByTestId(":exit-button").click();
  await expect.poll(exits).toHaveLength(1);
  await press(page, ":exit-button");
  await question.getByTestId(":delete-post").click();
  await expect.poll(exits).toEqual([
    ["onExit", true],
    ["onExit", true],
  ]);
});

test("the editor takes its dialogs along when it goes", async ({ editor }) => {
  const page = await editor.open();
  await press(page, ":view-multipage-nav");
  await press(page, ":page-actions");
  await press(page, ":page-settings-button");
  const settings = page.getByRole("dialog", { name: "Page Settings" });
  await settings.waitFor();
  await page.evaluate(() => editorHost.close());
  await settings.waitFor({ state: "detached" });
});
