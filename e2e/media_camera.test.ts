/*
 * Tests the camera on a workbench page of its own, with the browser's fake camera. The tests and
 * the page talk through `window`: refusals, delays and further cameras are set before "Open" is
 * pressed, and streams, requests, exits and the finished photo or video are read afterwards. The
 * empty type import brings in the declarations of these globals and nothing at run time.
 */
import type { Page } from "playwright-core";
import { expectAccessible } from "./accessibility";
import type {} from "./workbench/media/camera";
import { pass } from "./post_page";
import { expect, test, type SharedPages } from "./shared_pages";

/**
 * The mode travels in the hash, and options may follow it after a comma, as in the test of the
 * time limit.
 */
const open = (shared: SharedPages, mode: string) => shared.open(`media/camera.tsx#${mode}`);

/**
 * `exact` matters, as "Exit" would otherwise also match "Exit Recording".
 */
const press = (page: Page, name: string) => page.getByRole("button", { name, exact: true }).first().click();
/**
 * `every` is true of an empty list, so the length is checked first: no camera opened yet is not
 * the same as all cameras given back.
 */
const areCamerasOff = (page: Page) =>
  page.evaluate(() => window.streams.length > 0 && window.streams.every(({ active }) => !active));

/** Where the clock of the browser's fake camera stands on the photo. */
const findClock = (page: Page) =>
  page.evaluate(async () => {
    const photo = await createImageBitmap(await (await fetch(window.photoUrl)).blob());
    const canvas = new OffscreenCanvas(photo.width, photo.height);
    const context = canvas.getContext("2d")!;
    context.drawImage(photo, 0, 0);
    // Adds up a strip of 300 by 80 points. In a photo 1280 wide the left one runs from 100 to 400
    // and the right one from 880 to 1180, and the brighter side has the clock. Opacity adds the
    // same to both.
    const brightness = (x: number) =>
      context.getImageData(x, 10, 300, 80).data.reduce((sum, value) => sum + value, 0);
    return brightness(100) > brightness(photo.width - 400) ? "left" : "right";
  });

test("a photo is as the preview shows it, and the mirror stays for the next one", async ({ shared }) => {
  const page = await open(shared, "photo");
  await press(page, "Open");
  await page.getByRole("button", { name: "Take photo" }).first().waitFor();
  await expectAccessible(page);
  await press(page, "Take photo");
  await expect.poll(() => areCamerasOff(page)).toBe(true);
  await expect.poll(() => findClock(page)).toBe("left");

  await press(page, "Open");
  await press(page, "Mirror Camera");
  await page.getByRole("button", { name: "Take photo" }).first().waitFor();
  // The space bar takes the photo just as the button does, once the button is there.
  await page.keyboard.press("Space");
  await page.getByRole("button", { name: "Open" }).waitFor();
  await expect.poll(() => findClock(page)).toBe("right");

  // Opened a third time without touching the mirror, so the pressed state can only come from the
  // time before.
  await press(page, "Open");
  await page.getByRole("button", { name: "Mirror Camera", pressed: true }).waitFor();
});

test("a camera that is granted after the exit is given back", async ({ shared }) => {
  const page = await open(shared, "photo");
  // Holds the permission back long enough for "Exit" to come first.
  await page.evaluate(() => (window.permissionTakes = 500));
  await press(page, "Open");
  // Who leaves before that is never asked for a permission.
  await page.waitForFunction(() => window.asked.length);
  await press(page, "Exit");
  // This can only become true after the late stream has arrived, since `areCamerasOff` wants at
  // least one.
  await expect.poll(() => areCamerasOff(page)).toBe(true);
});

// Each refusal answers one request. A missing camera needs two, because the first failure is
// followed by a second, plainer request; a denied permission ends it at once.
test.for([
  [["NotAllowedError"], "Please Allow Access to Camera/Mic"],
  [["NotFoundError", "NotFoundError"], "This device has no camera"],
] as const)("after %s the camera says what is wrong and closes", async ([refusals, title], { shared }) => {
  const page = await open(shared, "photo");
  await page.evaluate((names) => window.refusals.push(...names), refusals);
  await press(page, "Open");
  await page.getByRole("dialog", { name: title }).waitFor();
  // The camera has not left yet while the message is open; that takes the "OK".
  expect(await page.evaluate(() => window.exits)).toBe(0);
  await press(page, "OK");
  await page.getByRole("button", { name: "Open" }).waitFor();
});

test("a camera without the wanted size is opened as it is, and others can be chosen", async ({ shared }) => {
  const page = await open(shared, "photo");
  await page.evaluate(() => {
    window.refusals.push("NotReadableError");
    window.otherCameras.push("back");
  });
  await press(page, "Open");
  await press(page, "Switch Camera");
  await page.getByRole("button", { name: "Take photo" }).first().waitFor();
  // Three requests: the wanted size, which is refused; the same without any size, hence `toEqual`;
  // and after the switch the other camera by its exact id, with the size wanted again.
  const asked = await page.evaluate(() => window.asked.map(({ video }) => video as MediaTrackConstraints));
  expect(asked[0]).toMatchObject({ width: 1280, height: 720 });
  expect(asked[1]).toEqual({ deviceId: expect.any(String) });
  expect(asked[2]).toMatchObject({ deviceId: { exact: "back" }, width: 1280 });
});

test("a video leaves out its pause and comes with a poster", async ({ shared }) => {
  const page = await open(shared, "video");
  await press(page, "Open");
  await press(page, "Start Video Recording");
  // Taken before the press, so `took` covers the whole recording with its pause and can serve as
  // an upper bound.
  const start = Date.now();
  await press(page, "Start Recording");
  await page.getByRole("button", { name: "Pause Video Recording" }).first().waitFor();
  await pass(page, 1000);
  await press(page, "Pause Video Recording");
  await pass(page, 1500);
  await press(page, "Resume Video Recording");
  await pass(page, 500);
  await press(page, "Finish Recording");
  const took = (Date.now() - start) / 1000;
  await expect.poll(() => areCamerasOff(page)).toBe(true);
  const video = await page.evaluate(async () => {
    const { assetUrl, duration, mimeType, videoInfo, thumbnail } = window.video!;
    const player = Object.assign(document.createElement("video"), { src: assetUrl, muted: true });
    // Far past the end, so the player stops at the last moment it has, which gives the real length
    // of the file to hold against the reported one.
    player.currentTime = 1000;
    await new Promise((resolve) => player.addEventListener("seeked", resolve));
    const poster = await createImageBitmap(thumbnail!.file!);
    return { duration, mimeType, videoInfo, end: player.currentTime, poster: [poster.width, poster.height] };
  });
  expect(video).toMatchObject({
    mimeType: "video/webm",
    videoInfo: { width: 640, height: 480, codecs: "vp8,opus" },
    poster: [640, 480],
  });
  // Recorded were 1 and 0.5 seconds, and 1.5 were paused. Both bounds leave a tenth of a second of
  // play: more than 1.4, and at least 1.4 less than the time that passed.
  expect(video.duration).toBeGreaterThan(1.4);
  expect(video.duration).toBeLessThan(took - 1.4);
  expect(Math.abs(video.end - video.duration!)).toBeLessThan(0.4);
});

test("a video ends by itself at the limit", async ({ shared }) => {
  const page = await open(shared, "video,max-video-recording-duration=2");
  // Set before the camera opens. Nobody presses "Start Recording" or "Finish Recording" in this
  // test.
  await page.evaluate(() => sessionStorage.setItem("videoTimerDelayIndex", "0"));
  await press(page, "Open");
  await press(page, "Start Video Recording");
  await page.getByRole("button", { name: "Open" }).waitFor();
  await expect.poll(() => page.evaluate(() => window.video?.duration)).toBe(2);
});

test("who breaks a video off stays at the camera, and can leave then", async ({ shared }) => {
  const page = await open(shared, "video");
  await press(page, "Open");
  await press(page, "Start Video Recording");
  await page.getByRole("dialog", { name: "Countdown" }).waitFor();
  // Breaks off during the countdown; the same button then has to work again.
  await page.keyboard.press("Escape");

  await press(page, "Start Video Recording");
  await press(page, "Start Recording");
  await page.getByRole("button", { name: "Pause Video Recording" }).first().waitFor();
  await press(page, "Exit");
  // Leaving during a recording asks first and then returns to the camera. Only the next "Exit"
  // closes it, so one exit is counted and no video is handed over.
  await press(page, "Exit Recording");
  await page.getByRole("button", { name: "Start Video Recording" }).first().waitFor();
  await press(page, "Exit");
  await expect.poll(() => areCamerasOff(page)).toBe(true);
  await expect.poll(() => page.evaluate(() => [window.exits, window.video])).toEqual([1, undefined]);
});
