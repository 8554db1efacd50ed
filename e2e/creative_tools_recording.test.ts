/*
 * Drives the editor's screen recording in a browser and checks what is left of it afterwards. A
 * test presses its way to the countdown, lets startRecording skip it and wait for a running timer,
 * draws or changes pages, and then either ends the recording or leaves it. The result is read back
 * with `look`, which gives a page's objects in order, so most checks compare lists of types in
 * which a drawing counts as "group" and the film as "kivoraVideo".
 */
import type { Page } from "playwright-core";
import { expect, look, openEditor, press, stroke, test, waitForPage } from "./creative_tools_page";
import { clickTwice } from "./fast_presses";

/**
 * The countdown must be open already, by ":add-recording" or ":re-record". The pattern refuses
 * seconds of 00: "Recording 0:00" keeps it waiting and "Recording 0:01" lets it go on, so a film
 * never ends before its timer has moved.
 */
async function startRecording(page: Page): Promise<void> {
  await press(page, ":complete-countdown-button");
  await page.getByText(/Recording \d:(?!00)\d\d/).waitFor();
}

async function finishRecording(page: Page): Promise<void> {
  await press(page, ":done-recording");
  await waitForPage(page);
}

const addPage = async (page: Page) => {
  await press(page, ":view-multipage-nav");
  await press(page, ":add-page");
  await page.getByLabel("View Page 2").waitFor();
};

test("a recording over several pages gets a first page of its own, and rests while a photo is taken", async ({
  editor,
}) => {
  const page = await editor.open();
  await press(page, ":add-recording");
  await startRecording(page);
  await stroke(page, [300, 300], [500, 400]);
  await addPage(page);
  await press(page, ":add-photo-menu");
  await press(page, ":add-photo");
  // `videoWidth` stays 0 until the camera's stream has sent its size, and a photo taken before
  // that would have no picture.
  await page.waitForFunction(() => document.querySelector("video")?.videoWidth);
  await page.getByTestId(":take-photo-button").first().click();
  await page.getByText(/Recording \d:\d\d/).waitFor();
  // The second click must not hand the post in.
  await clickTwice(page.getByTestId(":done-recording"));
  await page.getByText("Your multipage recording was added to a new page.").waitFor();
  await press(page, ":ok-button");
  expect(await page.evaluate(() => editorHost.finished)).toBeUndefined();
  const types = [];
  // The recording stands on page 1, which pushes the drawing to page 2 and the photo to page 3,
  // though the drawing was begun first.
  for (const index of [0, 1, 2]) types.push((await look(page, index)).map(({ type }) => type));
  expect(types).toEqual([["kivoraVideo"], ["group"], ["image"]]);
});

test("the button that ends a recording is whole on phones and small tablets", async ({ editor }) => {
  // Each row holds the attributes for one opening, followed by the widths tried in that same
  // editor while its recording runs on.
  for (const [attributes, ...widths] of [
    [{}, 360, 533],
    [{ promptObj: { template_item_id: "item.1" } }, 360, 600, 768],
  ] as const) {
    const page = await editor.open(attributes);
    await press(page, ":add-recording");
    await startRecording(page);
    for (const width of widths) {
      await page.setViewportSize({ width, height: 1024 });
      // Pixels between the button's right edge and the window's. With a width of 360 and an edge
      // at 372 it is -12, which means that the button is cut off.
      const room = () =>
        page
          .getByTestId(":done-recording")
          .evaluate((button) => innerWidth - button.getBoundingClientRect().right);
      await expect.poll(room, { message: `${width}` }).toBeGreaterThanOrEqual(0);
    }
  }
});

test("a recording is kept as far as it has come; leaving it drops the film, not the drawing", async ({
  editor,
}) => {
  const page = await editor.open();
  // Opens the editor anew with a host that notes the size of the film in each autosave. Without a
  // recording the size is undefined.
  await page.evaluate(() =>
    editorHost.open({ autosaveDrawing: ({ recording }) => Object.assign(window, { film: recording?.size }) }),
  );
  await waitForPage(page);
  await press(page, ":add-recording");
  await startRecording(page);
  await stroke(page, [300, 300], [500, 400]);
  await page.waitForFunction(() => (window as { film?: number }).film);
  await press(page, ":exit-button");
  await page.getByRole("button", { name: "Exit Recording" }).click();
  await waitForPage(page);
  expect((await look(page)).map(({ type }) => type)).toEqual(["group"]);
  // Leaving has to lead to another autosave without a film, or the size noted before would stay on
  // the window.
  await page.waitForFunction(() => !(window as { film?: number }).film);
});

test("the page is filmed while somebody draws and explains, and the film lies on it", async ({ pieces }) => {
  const page = await openEditor(pieces, {}, { hasOwnClock: true });
  await press(page, ":add-recording");
  await startRecording(page);
  await stroke(page, [300, 300], [500, 400]);
  await page.keyboard.press("r");
  await page.getByText(/Paused/).waitFor();
  await page.keyboard.press("r");
  await page.getByText(/Recording/).waitFor();
  await finishRecording(page);
  const [, film] = await look(page);
  expect(film).toMatchObject({ type: "kivoraVideo", origin: "screen_recording" });
  expect(film.videoSrc_S3id).toMatch(/\.webm$/);

  // Who breaks off a new one keeps the old one.
  await press(page, ":add-recording");
  // The countdown waits for the press, however busy the machine is.
  await page.clock.pauseAt(Date.now() + 5_000);
  await press(page, ":re-record");
  await press(page, ":cancel-countdown-button");
  await page.clock.resume();
  expect((await look(page))[1]).toMatchObject({ videoId: film.videoId, visible: true });
  await press(page, ":add-recording");
  await press(page, ":re-record");
  await startRecording(page);
  await finishRecording(page);
  const again = await look(page);
  expect(again.map(({ type }) => type)).toEqual(["group", "kivoraVideo"]);
  expect(again[1].videoId).not.toBe(film.videoId);

  // Nor is it lost with one that has begun. What was drawn meanwhile stays in sight.
  for (const isUndone of [false, true]) {
    await press(page, ":add-recording");
    await press(page, ":re-record");
    await startRecording(page);
    await stroke(page, [300, 400], [500, 300]);
    // Only the second round gets here. Its two undos must still leave the film and the drawings on
    // both sides of it.
    for (let step = 0; isUndone && step < 2; step++) await press(page, ":undo-button");
    await press(page, ":exit-button");
    await page.getByRole("button", { name: "Exit Recording" }).click();
    await page.getByText(/Recording \d/).waitFor({ state: "detached" });
    const left = await look(page);
    expect(left.map(({ type }) => type)).toEqual(["group", "kivoraVideo", "group"]);
    expect(left[1].videoId).toBe(again[1].videoId);
  }
});
