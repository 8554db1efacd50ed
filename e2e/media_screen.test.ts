/*
 * Films the canvas of the editor workbench and checks the film as well as the states of the
 * session. The helper open waits until the page is ready, makes a session, gives its recorder the
 * canvas and leaves both on window.used. The tests then start, stop or break off that session
 * inside the page and read its state and recordings from there.
 */
import type { Page } from "playwright-core";
import { pass } from "./post_page";
import { expect, testServed as test, type SharedPages } from "./shared_pages";
import type { EditorWorkbench } from "./workbench/canvas/editor";
import type { ScreenWorkbench } from "./workbench/media/screen";

/**
 * Tells the compiler what the page has on its window: both workbenches, and the session that open
 * puts there as used.
 */
declare const window: Window & EditorWorkbench & ScreenWorkbench & { used: Session };
type Session = ReturnType<ScreenWorkbench["createSession"]>;

const open = async (shared: SharedPages, options: Parameters<ScreenWorkbench["createSession"]>[0] = {}) => {
  const page = await shared.open("media/screen.tsx");
  await page.waitForFunction(() => window.isReady);
  await page.evaluate((settings) => {
    window.used = window.createSession(settings);
    // The recorder gets its canvas here, before a test can call start.
    window.used.recorder.setCanvas(window.editor.scene.canvas);
  }, options);
  return page;
};

const state = (page: Page) => page.evaluate(() => window.used.session.state._status);

test("the film shows what is drawn, also the stroke that isn't finished", async ({ shared }) => {
  const page = await open(shared);
  await page.evaluate(() => window.used.session.start());
  await page.mouse.move(100, 300);
  await page.mouse.down();
  // The button stays down, so the stroke isn't finished. It runs from x = 100 to 700 at y = 300,
  // and the pixel at (400, 300) read below is its middle.
  await page.mouse.move(700, 300, { steps: 10 });
  const color = () =>
    page.evaluate(() => [...window.filmed!.getContext("2d")!.getImageData(400, 300, 1, 1).data]);
  await expect.poll(color).toEqual([0xcc, 0x33, 0x44, 255]);
  await pass(page, 1000);
  await page.evaluate(() => window.used.session.stop());

  const film = await page.evaluate(async () => {
    const [{ assetUrl, mimeType, duration, videoInfo, thumbnail }] = window.used.recordings;
    const video = document.createElement("video");
    video.muted = true;
    video.src = assetUrl;
    await video.play();
    await new Promise((end) => video.addEventListener("ended", end));
    // After the end currentTime is the length that was really played, so missing tells how far the
    // stated duration is off.
    return { missing: duration! - video.currentTime, mimeType, videoInfo, poster: thumbnail!.mimeType };
  });
  expect(film).toMatchObject({
    mimeType: "video/webm",
    videoInfo: { codecs: expect.stringContaining("vp8"), width: 800, height: 600 },
    poster: "image/png",
  });
  expect(Math.abs(film.missing)).toBeLessThan(0.5);
});

test("a countdown that is broken off leaves nothing on, and the next recording starts", async ({
  shared,
}) => {
  const page = await open(shared, { countDownFrom: 3 });
  // void drops the promise of start. Otherwise evaluate would wait for it, and the test couldn't
  // act during the countdown.
  const start = () => page.evaluate(() => void window.used.session.start());
  await start();
  await page.getByText("Record your screen and voice in... 3").waitFor();
  await page.keyboard.press("Escape");
  await expect.poll(() => state(page)).toBe("OFF");

  // The countdown is broken off once by Escape and once by cancel. The third start then has to
  // reach RECORDING and yield exactly one recording.
  await start();
  await page.getByText("Record your screen and voice in... 3").waitFor();
  await page.evaluate(() => window.used.session.cancel());
  await page.getByRole("dialog").waitFor({ state: "detached" });

  await start();
  await page.getByTestId(":complete-countdown-button").click();
  await expect.poll(() => state(page)).toBe("RECORDING");
  await page.evaluate(() => window.used.session.stop());
  await expect.poll(() => page.evaluate(() => window.used.recordings.length)).toBe(1);
});

test("a lost page is told at once", async ({ shared }) => {
  const page = await open(shared);
  await page.evaluate(async () => {
    await window.used.session.start();
    // Takes the canvas away while the recording runs, which must end it with a message.
    window.used.recorder.setCanvas(undefined);
  });
  await page.getByRole("dialog", { name: "Sorry, something went wrong." }).waitFor();
  await expect.poll(() => state(page)).toBe("OFF");
});
