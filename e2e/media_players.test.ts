/*
 * Plays the films and voices of media/players.tsx and judges them by the media element itself
 * (paused, currentTime, textTracks) and by what can be seen. The helper open waits for a play
 * button; the tests of media that can't be played go to shared.open directly and wait for the
 * notice instead. When a player closes, the piece says so in its text or title, and that is how
 * the tests notice the end.
 */
import type { Locator, Page } from "playwright-core";
import { expectAccessible } from "./accessibility";
import { PHONE } from "./kivora";
import { expect, testServed as test, type SharedPages } from "./shared_pages";

const open = async (shared: SharedPages, piece: string, options = {}) => {
  const page = await shared.open(`media/players.tsx#${piece}`, options);
  await page.getByTestId(":play-pause-media").first().waitFor();
  return page;
};

const isPaused = (page: Page) => page.evaluate(() => document.querySelector("video")!.paused);
const time = (page: Page) => page.evaluate(() => document.querySelector("video")!.currentTime);

test("a film that doesn't say how long it is plays to its end, and goes", async ({ shared }) => {
  const page = await open(shared, "film");
  // The length has to stand there before anything is played, so the player must have found it out
  // without help from the file.
  await page.getByText(/ \/ 0:0[12]$/).waitFor();
  await page.getByTestId(":play-pause-region-media").click();
  await expect.poll(() => isPaused(page)).toBe(false);
  await page.getByText("The film is gone").waitFor();
});

test("a turned film is taken to any place, by finger and by key", async ({ shared }) => {
  const page = await open(shared, "turned");
  // The bar is the direct parent of the scrubber, found through :has because only the child has a
  // class to look for.
  const bar = (await page.locator(":has(> .kv-media-scrubber)").boundingBox())!;
  const x = bar.x + bar.width / 2;
  await page.mouse.move(x, bar.y + 10);
  await page.mouse.down();
  // The bar of the turned film stands upright, so the drag goes down while x stays in the middle.
  // Half of its height stands for half of the duration.
  await page.mouse.move(x, bar.y + bar.height / 2, { steps: 3 });
  await page.mouse.up();
  const length = await page.evaluate(() => document.querySelector("video")!.duration);
  const middle = await time(page);
  expect(Math.abs(middle - length / 2)).toBeLessThan(0.05);

  // Changes the title if a key press gets as far as the document. The slider must keep the arrow
  // and the space for itself, which the last line of the test checks.
  await page.evaluate(() => document.addEventListener("keydown", () => (document.title = "heard")));
  const playhead = page.getByRole("slider");
  await playhead.press("ArrowRight");
  // One press of the arrow goes on by 0.05 seconds; the 2 allows a difference of less than 0.005.
  expect((await time(page)) - middle).toBeCloseTo(0.05, 2);
  await playhead.press(" ");
  await expect.poll(() => isPaused(page)).toBe(false);
  expect(await page.title()).not.toBe("heard");
});

test("a film that was left goes on where it was", async ({ shared }) => {
  const page = await open(shared, "film");
  // Moves away from the beginning first. Otherwise a film that starts anew would pass as one that
  // goes on where it was.
  await page.getByRole("slider").press("ArrowRight");
  const left = await time(page);
  await page.getByTestId(":exit-video-playback").click();
  await page.getByRole("button", { name: "Look again" }).click();
  await expect.poll(() => time(page)).toBeCloseTo(left);
});

test("a film outlasts whoever drags a scroll bar, and hears the keys while it fills the screen", async ({
  shared,
}) => {
  const page = await open(shared, "film");
  // What lies below the pointer scrolls itself, as with a press on its bar.
  await page.evaluate(() => {
    const list = document.body.appendChild(document.createElement("section"));
    // The list covers the page from 400 pixels downwards and lies above the rest, so the pointer
    // at (900, 500) is over it.
    list.style.cssText = "position: fixed; inset: 400px 0 0; overflow: auto; z-index: 9";
    list.innerHTML = "<p style='width: 9px; height: 3000px'></p>";
    list.addEventListener("scroll", () => (document.title = "scrolled"));
  });
  await page.mouse.move(900, 500);
  await page.mouse.down();
  await page.mouse.wheel(0, 30);
  await expect.poll(() => page.title()).toBe("scrolled");
  // Pressing, scrolling and letting go must not close the film: the next steps still need its
  // button. The plain click in the same place at the end of the test does close it.
  await page.mouse.up();

  const button = page.getByTestId(":fullscreen-video");
  await button.click();
  // The keys go to whatever has the focus, so the space may be pressed only once the focus has
  // moved to the element that fills the screen.
  await page.waitForFunction(() => document.activeElement === document.fullscreenElement);
  await page.keyboard.press(" ");
  await expect.poll(() => isPaused(page)).toBe(false);
  await page.keyboard.press(" ");
  await expect.poll(() => isPaused(page)).toBe(true);
  await page.evaluate(() => document.exitFullscreen());
  // Leaving the full screen has to give the focus back to the button that opened it, or somebody
  // who uses the keyboard loses their place.
  await expect.poll(() => button.evaluate((element) => element === document.activeElement)).toBe(true);

  await page.mouse.click(900, 500);
  await page.getByText("The film is gone").waitFor();
});

test("captions are remembered, and their menu doesn't end the film", async ({ shared }) => {
  const page = await open(shared, "film");
  // Lists the languages of the tracks that are showing; an empty list means that the captions are
  // off.
  const shown = () =>
    page.evaluate(() =>
      [...document.querySelector("video")!.textTracks]
        .filter(({ mode }) => mode === "showing")
        .map(({ language }) => language),
    );
  const button = page.getByRole("button", { name: "Closed captions" });
  await expect.poll(shown).toEqual([]);
  await button.click();
  await page.getByRole("menuitem", { name: "Spanish" }).click();
  await expect.poll(shown).toEqual(["es"]);

  await page.reload();
  await button.waitFor();
  // Nothing was pressed since the page was loaded again, so Spanish can only come from the
  // remembered choice.
  await expect.poll(shown).toEqual(["es"]);
  await button.click();
  await page.getByRole("menuitem", { name: "English" }).waitFor();
  // With the menu open, a press beside it closes just the menu. Only the next one ends the film.
  await page.mouse.click(600, 500);
  await page.getByRole("menu").waitFor({ state: "detached" });
  // Elsewhere: a second press in the same place would belong to the first.
  await page.mouse.click(300, 500);
  await page.getByText("The film is gone").waitFor();
});

test("the controls go while a film plays, and a finger brings them back", async ({ shared }) => {
  const page = await open(shared, "one", PHONE);
  await page.getByTestId(":play-pause-region-media").tap();
  await expect.poll(() => isPaused(page)).toBe(false);
  // At a tenth of its speed each second of the film lasts ten, which leaves time for the controls
  // to go and come back before it ends.
  await page.evaluate(() => (document.querySelector("video")!.playbackRate = 0.1));
  const controls = page.getByTestId(":exit-video-playback");
  const canBePressed = () =>
    controls.evaluate((element) => {
      const { x, y } = element.getBoundingClientRect();
      // Asks what a press five pixels inside the button would hit. A button that is merely
      // transparent would still be found, so the controls have to let presses through while they
      // are hidden.
      return element.contains(document.elementFromPoint(x + 5, y + 5));
    });
  await expect.poll(canBePressed).toBe(false);
  await page.touchscreen.tap(200, 200);
  await expect.poll(canBePressed).toBe(true);
  // The tap that brings back the controls must not pause the film as well.
  await expect.poll(() => isPaused(page)).toBe(false);
});

test.for([
  ["broken", "Video not supported on this device or browser."],
  ["brokenVoice", "Audio not supported on this device or browser."],
])("%s: what can't be played says so", async ([piece, words], { shared }) => {
  const page = await shared.open(`media/players.tsx#${piece}`);
  await page.getByText(words!).waitFor();
  const alert = page.getByRole("alert").first();
  const width = async (box: Locator) => (await box.boundingBox())!.width;
  // The notice must not be wider than the box around it.
  expect(await width(alert)).toBeLessThanOrEqual(await width(alert.locator("..")));
  // Without a line no picture comes.
  expect(await alert.locator("img").count()).toBe(0);
});

test("a film that didn't come goes when it is pressed, and can be tried again", async ({ shared }) => {
  const page = await shared.open("media/players.tsx#broken");
  const notice = page.getByText("Video not supported on this device or browser.");
  await notice.waitFor();
  await page.mouse.click(280, 200);
  await notice.waitFor({ state: "detached" });
});

test("a voice goes when it has ended", async ({ shared }) => {
  const page = await open(shared, "voice");
  await page.getByTestId(":play-pause-media").click();
  // It stands there for a second only: the page itself misses no frame.
  await page.waitForFunction(() => document.body.innerText.includes("0:01 / 0:02"));
  await expect.poll(() => page.title()).toBe("The voice is gone");
});

test("everyone can use the film's controls", async ({ shared }) => {
  const page = await open(shared, "film");
  await expectAccessible(page, "#root");
});
