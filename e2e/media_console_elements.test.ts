/*
 * Opens pieces of the workbench page media/files.tsx, named after the "#", and checks how a camera
 * picture, a voice recording and a picture from the phone app come and go. The tests press the
 * visible buttons, then read what the page keeps on window (photo, audioVars, chosen). Those reads
 * are polled where the page may need a moment after the press.
 */
import { expectAccessible } from "./accessibility";
import { recordASecond } from "./recording";
import type {} from "./workbench/media/files";
import { expect, testServed as test } from "./shared_pages";

test("the camera for a person's picture is switched off when it goes", async ({ shared }) => {
  const page = await shared.open("media/files.tsx#camera");
  await page.getByRole("button", { name: "Take photo" }).waitFor();
  await expectAccessible(page);
  await page.keyboard.press("Space");
  await page.getByRole("button", { name: "Re-take photo" }).click();
  await page.getByRole("button", { name: "Take photo" }).click();
  await page.getByRole("button", { name: "Re-take photo" }).waitFor();
  await expect.poll(() => page.evaluate(() => window.photo.url)).toMatch(/^data:image\/png/);
  // The stream is kept by its handle before the press below, because afterwards the video element
  // may be gone. A MediaStream is active while one of its tracks still runs, so false means that
  // every track has ended.
  const camera = await page.evaluateHandle(() => document.querySelector("video")!.srcObject as MediaStream);
  await page.getByRole("button", { name: "Take away" }).click();
  await expect.poll(() => camera.evaluate(({ active }) => active)).toBe(false);
});

test("a voice is finished when somebody wants to move on, and can be thrown away", async ({ shared }) => {
  const page = await shared.open("media/files.tsx#voice");
  await page.getByRole("button", { name: "Record voice" }).click();
  await recordASecond(page);
  await page.evaluate(() => window.audioVars.endRecording!());
  await page.getByRole("button", { name: "Remove recording" }).waitFor();
  await expectAccessible(page);
  const { format, type, timer } = await page.evaluate(() => ({
    format: window.audioVars.audioFormat,
    type: window.audioVars.audioFile!.type,
    timer: window.audioVars.audioTimer!,
  }));
  expect([format, type]).toEqual(["mp3", "audio/mp3"]);
  expect(timer).toBeGreaterThan(600);

  await page.getByRole("button", { name: "Remove recording" }).click();
  await page.getByRole("button", { name: "Delete" }).click();
  await page.getByRole("button", { name: "Record voice" }).waitFor();
  await expect.poll(() => page.evaluate(() => window.audioVars.audioFile)).toBeNull();
});

test("inside the phone app a picture comes from its own chooser, one at a time", async ({ shared }) => {
  const userAgent = "Mozilla/5.0 KivoraIOSWebview";
  const page = await shared.open("media/files.tsx#picture", { userAgent });
  // This app can't choose files yet.
  await page.getByRole("button", { name: "OK" }).click();
  await page.evaluate(() => {
    const assetUrl = "data:image/png;base64,iVBORw0KGgo=";
    const photo = { assetUrl, mimeType: "image/png", fileName: "me.png", fileSize: 8 };
    const answers = [[photo, photo], [photo]];
    // Answers under the messageId of the request. shift gives the first request two photos and the
    // second a single one, so only the second can fill window.photo.
    const postMessage = ({ messageId }: { messageId: string }) =>
      nativeBridgeMessageHandler.respond(messageId, { assets: answers.shift() });
    Object.assign(window, { webappBridge: { messageHandlers: { file: { postMessage } } } });
    nativeBridgeMessageHandler.register({ file: ["openChooser"] });
  });
  await page.getByRole("button", { name: "Photo Library" }).click();
  await page.getByRole("button", { name: "OK" }).click();
  await page.getByRole("button", { name: "Photo Library" }).click();
  await page.waitForFunction(() => window.photo.url?.startsWith("data:image/png"));
  // One error is from the start, when the app had no chooser, the other from the answer with two
  // photos. The single photo adds nothing here.
  await expect.poll(() => page.evaluate(() => window.chosen)).toEqual([["error"], ["error"]]);
});
