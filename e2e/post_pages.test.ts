/*
 * Plays, swipes and presses through the pages of posts, in the feed and opened large, and checks
 * what sounds, moves and fits on the screen. The tests first write films, voices, links, sizes or
 * broken data into the rows of item_page, and open a browser only then, so that it loads the
 * prepared post. Sound is judged by the media elements themselves, through a count kept in the
 * page or the paused state of one player. Where a player reacts a moment later, its state is
 * polled.
 */
import type { Page } from "playwright-core";
import { DEMO } from "../service/people/demo";
import type { CompositeImageHotspot } from "../src/core/records/item";
import { findPost, openAs, scrollTo, storedPost } from "./journal_page";
import { expect, PHONE, test, type Kivora } from "./kivora";
import { clickTwice, tapTwice } from "./fast_presses";
import { pass } from "./post_page";

/** An object in a row below the others, on a picture of 800 by 600. */
function hotspot(row: number, ...actions: object[]): CompositeImageHotspot {
  // In pixels of the picture: row 1 reaches from 180 to 280, with 40 pixels between two rows. Row
  // 3 still ends at 560, but row 4 would begin at the lower edge, 600.
  const [left, right, top, bottom] = [300, 500, 40 + row * 140, 140 + row * 140];
  const coords = {
    tl: { x: left, y: top },
    tr: { x: right, y: top },
    bl: { x: left, y: bottom },
    br: { x: right, y: bottom },
  };
  return { actions: actions as CompositeImageHotspot["actions"], coords, angle: 0 };
}

/**
 * From 800 the finger goes to 700, 600 and 500. A start below 300 would take it past the left edge
 * of the window.
 */
async function swipeLeft(page: Page, start = 800, y = 300): Promise<void> {
  const devTools = await page.context().newCDPSession(page);
  const touch = (type: "touchStart" | "touchMove" | "touchEnd", ...xs: number[]) =>
    devTools.send("Input.dispatchTouchEvent", { type, touchPoints: xs.map((x) => ({ x, y })) });
  await touch("touchStart", start);
  for (const way of [100, 200, 300]) await touch("touchMove", start - way);
  // The finger rests before it leaves: while a page still flies on, the next tap only stops it.
  await pass(page, 200);
  // The same place once more, so that the last move before the finger lifts covers no distance.
  // The end of a touch has to come without points, which is what an empty list of xs gives.
  await touch("touchMove", start - 300);
  await touch("touchEnd");
}

/** On the first page of a post: a film, a voice and a link. */
function addHotspots(kivora: Kivora): string {
  const { db } = kivora.service;
  const { item_id } = storedPost(kivora, "Na segunda-feira");
  // max() passes over NULL, so this finds a film and a voice on whatever pages have them. An
  // aggregate without groups returns one row in any case.
  const files = db.get<{ film: string; voice: string }>(
    "SELECT max(video) AS film, max(audio_caption) AS voice FROM item_page",
  )!;
  const hotspots = [
    hotspot(0, { action: "video", payload: { videoSrc_S3id: files.film } }),
    hotspot(1, { action: "audio", payload: { audioSrc_S3id: files.voice } }),
    hotspot(2, { action: "link", payload: { type: "relative_page", destination: "next_page" } }),
  ];
  // Only the first page gets them, as JSON text, in place of any it had. Call this before a
  // browser loads the post.
  db.run("UPDATE item_page SET hotspots = @hotspots WHERE item_id = @item_id AND position = 0", {
    item_id,
    hotspots: JSON.stringify(hotspots),
  });
  return item_id;
}

/** Counts what plays, also what never came into the page. What plays takes ten times as long. */
async function watchPlayers(page: Page): Promise<() => Promise<number>> {
  // The wrapper and the list live in the document that is open now. Call this after the page has
  // loaded; a reload would drop both.
  await page.evaluate(() => {
    const players: HTMLMediaElement[] = [];
    const { createElement } = document;
    document.createElement = (...options: [string]) => {
      const element = createElement.apply(document, options);
      if (element instanceof HTMLMediaElement) players.push(element);
      return element;
    };
    // Play events don't bubble, so the listener has to catch them on their way down. A player that
    // reaches its end counts as paused, and at a tenth of the speed even a short sound lasts
    // through the checks.
    document.addEventListener(
      "play",
      ({ target }) => ((target as HTMLMediaElement).playbackRate = 0.1),
      true,
    );
    Object.assign(window, { players });
  });
  return () =>
    page.evaluate(() => {
      const { players } = window as unknown as { players: HTMLMediaElement[] };
      return players.filter(({ paused }) => !paused).length;
    });
}

test("a film that is opened from the feed sounds once, obeys its buttons and ends with its post", async ({
  kivora,
}) => {
  addHotspots(kivora);
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}`);
  const countPlaying = await watchPlayers(page);
  const post = findPost(page, "Na segunda-feira");
  await scrollTo(post);
  const film = page.getByRole("dialog").locator(":has(> video)");
  await post.getByTestId(":watch-video").click();
  // A button named Pause shows that the film plays, one named Play that it rests. With several of
  // that name the wait would fail without first().
  await film.getByRole("button", { name: "Pause" }).first().waitFor();
  await page.keyboard.press(" ");
  await film.getByRole("button", { name: "Play" }).first().waitFor();
  // In Safari the post around it keeps the focus.
  await page.evaluate(() => (document.activeElement as HTMLElement).blur());
  await page.keyboard.press(" ");
  await film.getByRole("button", { name: "Pause" }).first().waitFor();
  await page.keyboard.press("Escape");

  await post.getByTestId(":watch-video").press("Enter");
  await film.getByRole("button", { name: "Pause" }).first().waitFor();
  // The first film was closed while it played. A count of one shows that it doesn't go on beside
  // the second.
  expect(await countPlaying()).toBe(1);
  await page.keyboard.press(" ");
  await expect.poll(countPlaying).toBe(0);
  const playButton = film.getByTestId(":play-pause-media");
  await playButton.click();
  await expect.poll(countPlaying).toBe(1);

  await clickTwice(film.getByTestId(":play-pause-region-media"));
  await page.waitForFunction(() => document.fullscreenElement !== null);
  await page.evaluate(() => document.exitFullscreen());
  // Two presses would have enlarged the page.
  await expect.poll(() => page.getByRole("dialog").locator("[style*='scale(']").count()).toBe(0);
  expect(await countPlaying()).toBe(1);
  await page.keyboard.press("Escape");
  await film.waitFor({ state: "detached" });
  // The count includes players that have left the page, which a look at the dialog would miss.
  await expect.poll(countPlaying).toBe(0);

  // With the focus it would keep its buttons over the picture.
  await post.getByTestId(":watch-video").click();
  await film.getByRole("button", { name: "Pause" }).first().waitFor();
  expect(await film.locator(":focus-visible").count()).toBe(0);
});

test("the film, the voice and the links of a page work where the post is large", async ({ kivora }) => {
  const item_id = addHotspots(kivora);
  const page = await openAs(kivora, "teacher", `/item/${item_id}`, { hasTouch: true });
  const dialog = page.getByRole("dialog", { name: "Beatriz" });

  await tapTwice(dialog.getByRole("button", { name: "Watch Video" }));
  await expect
    .poll(() => dialog.locator("video").evaluate((film: HTMLVideoElement) => film.paused))
    .toBe(false);
  // The voice ends the film, which kept the swipes for its own buttons.
  await dialog.getByRole("button", { name: "Listen to audio" }).tap();
  await dialog.locator("video").waitFor({ state: "detached" });
  // A finger on its bar turns no page.
  const bar = (await dialog.locator(":has(> .kv-media-scrubber)").boundingBox())!;
  // Starts 5 pixels inside the right end of the bar. If this swipe turned the page, the next would
  // lead to 3 / 3, and the wait for 2 / 3 would fail.
  await swipeLeft(page, bar.x + bar.width - 5, bar.y + bar.height / 2);
  await swipeLeft(page);
  await dialog.getByText("2 / 3").waitFor();

  await dialog.getByRole("button", { name: "previous page" }).tap();
  const link = dialog.getByRole("button", { name: "Follow Link to Next Page" });
  // With a finger, the first tap brings up the words, and only a later one follows the link.
  await link.tap();
  await dialog.getByText("Next Page", { exact: true }).waitFor();
  // Two quick taps would enlarge the page.
  await pass(page, 500);
  await link.tap();
  await dialog.getByText("2 / 3").waitFor();

  // Who has a mouse presses the blue words that come with the button.
  await dialog.getByRole("button", { name: "previous page" }).click();
  await link.hover();
  await dialog.getByText("Next Page", { exact: true }).click();
  await dialog.getByText("2 / 3").waitFor();
});

test("one voice is heard at a time, none behind a post or while somebody speaks, and a paused one plays on", async ({
  kivora,
}) => {
  const item_id = addHotspots(kivora);
  kivora.service.db.run(
    `UPDATE item_page SET audio_caption = (SELECT max(audio_caption) FROM item_page)
     WHERE item_id = @item_id AND position = 0`,
    { item_id },
  );
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}`);
  const countPlaying = await watchPlayers(page);
  const post = findPost(page, "Na segunda-feira");
  await scrollTo(post);
  await post.getByRole("button", { name: "Play" }).click();
  await expect.poll(countPlaying).toBe(1);
  // The buttons of the voice stay behind.
  await post.getByTestId(":open-item-modal").click({ position: { x: 20, y: 20 } });
  const dialog = page.getByRole("dialog", { name: "Beatriz" });
  await dialog.waitFor();
  await expect.poll(countPlaying).toBe(0);
  const onPage = dialog.getByRole("button", { name: "Listen to audio" });
  await onPage.click();
  // The caption and the hotspot take their file from the same max(), so both players hold the same
  // sound. The label of the audio element tells them apart.
  const [voice, caption] = ["Audio Player", "Audio Caption"].map((name) =>
    dialog.locator(`:has(> audio[aria-label="${name}"])`),
  );
  const isPaused = (player = voice!) =>
    player.locator("audio").evaluate((sound: HTMLAudioElement) => sound.paused);
  await expect.poll(isPaused).toBe(false);
  // A press takes it on, and so does the next one: its player stays where it is.
  const bar = (await voice!.locator(":has(> .kv-media-scrubber)").boundingBox())!;
  const time = () => voice!.locator("audio").evaluate((sound: HTMLAudioElement) => sound.currentTime);
  for (const share of [0.3, 0.6]) {
    // At a tenth of the speed a second of playing adds only 0.1 to the time, so a gain of more
    // than 1 comes from the press.
    const before = await time();
    await page.mouse.click(bar.x + bar.width * share, bar.y + bar.height / 2);
    expect(await time()).toBeGreaterThan(before + 1);
  }
  const left = await time();

  await caption!.getByRole("button", { name: "Play" }).click();
  await expect.poll(isPaused).toBe(true);
  expect(await isPaused(caption)).toBe(false);
  await onPage.click();
  await expect.poll(isPaused).toBe(false);
  // The time was read while the voice still played, so it may have gone a little further before it
  // paused. A voice that began anew would be near 0.
  expect(await time()).toBeGreaterThanOrEqual(left);
  await expect.poll(() => isPaused(caption)).toBe(true);

  await dialog.getByRole("button", { name: "Add Comment" }).click();
  await dialog.getByRole("button", { name: "Add Voice Comment" }).click();
  await page.getByRole("button", { name: "Record voice" }).click();
  await expect.poll(isPaused).toBe(true);
});

test("on a phone the buttons that turn pages cover no words", async ({ kivora }) => {
  const { item_id } = storedPost(kivora, "Na segunda-feira");
  const page = await openAs(kivora, "teacher", `/item/${item_id}`, PHONE);
  const dialog = page.getByRole("dialog", { name: "Beatriz" });
  const picture = dialog.getByTestId(/^:item-item_page/);
  for (const name of ["previous page", "next page"]) {
    const button = dialog.getByRole("button", { name, exact: true });
    // The picture comes anew with what makes it work.
    const distance = async () => {
      const [above, below] = [await button.boundingBox(), await picture.boundingBox()];
      // The gap between the two: a button from 100 to 140 above a picture at 150 gives 10, and
      // less than 0 means that they overlap. Without a box the result is null, which fails the
      // comparison, so the poll goes on.
      return above && below && below.y - above.y - above.height;
    };
    await expect.poll(distance).toBeGreaterThanOrEqual(0);
  }
});

test("whoever presses on turns all pages of an album, whatever their shape", async ({ kivora }) => {
  const { item_id } = storedPost(kivora, "Na segunda-feira");
  // Tall, flat and in between, so that the height changes at each turn. On the flat page the film
  // reaches from 40 to 140, and its middle, 90, is half of 180. Nobody plays it, so it needs no
  // file.
  const pages: [width: number, height: number, ...hotspots: CompositeImageHotspot[]][] = [
    [600, 800],
    // The film lies in the middle.
    [800, 180, hotspot(0, { action: "video", payload: {} })],
    [800, 600],
  ];
  for (const [position, [width, height, ...hotspots]] of pages.entries()) {
    kivora.service.db.run(
      `UPDATE item_page SET image_width = @width, image_height = @height, hotspots = @hotspots
       WHERE item_id = @item_id AND position = @position`,
      { item_id, position, width, height, hotspots: JSON.stringify(hotspots) },
    );
  }
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}`);
  const post = findPost(page, "What a patient moon watcher you are.");
  await scrollTo(post);
  await post.getByRole("button", { name: "next page" }).click();
  // The click has led to page 2. Each press goes one further: to 3, from there round to 1, then to
  // 2. The button has to lie under the resting pointer each time.
  for (const number of [2, 3, 1]) {
    await post.getByText(`${number} / 3`).waitFor();
    // The pointer stays where it is.
    await page.mouse.down();
    await page.mouse.up();
  }
  await post.getByText("2 / 3").waitFor();

  const measure = async () => {
    const ids = [":open-item-modal", /^:item-item_page/, ":watch-video"];
    const boxes = await Promise.all(ids.map((id) => post.getByTestId(id).boundingBox()));
    // The first box is the one that opens the post, the others are the page and its film. Their
    // middles may differ by less than a pixel, and there is room where the first is over a pixel
    // higher than the page.
    const [middle, ...others] = boxes.map((box) => box!.y + box!.height / 2);
    return {
      isCentred: others.every((other) => Math.abs(other - middle!) < 1),
      hasRoom: boxes[0]!.height > boxes[1]!.height + 1,
    };
  };
  await expect.poll(measure).toEqual({ isCentred: true, hasRoom: true });
  // There the buttons stand above the page.
  await page.setViewportSize({ width: 590, height: 800 });
  await expect.poll(measure).toEqual({ isCentred: true, hasRoom: false });
});

test("an opened photo without words fits into the window of a small laptop", async ({ kivora }) => {
  const { item_id } = storedPost(kivora, "Go, snail, go!");
  kivora.service.db.run("UPDATE item_page SET caption = NULL WHERE item_id = @item_id", { item_id });
  const page = await openAs(kivora, "coteacher", `/item/${item_id}`);
  const post = page.getByRole("dialog").getByRole("article");
  await post.getByTestId(/^:item-item_page/).waitFor();
  const overflow = await post.evaluate((card) => {
    // The box that scrolls is taken to be two levels above the article, so a change of the markup
    // would measure another one. As scrollHeight is never below clientHeight, 0 means that there
    // is nothing to scroll.
    const content = card.parentElement!.parentElement!;
    return content.scrollHeight - content.clientHeight;
  });
  expect(overflow).toBe(0);
});

test("a post that can't be drawn says so among the others, and can be deleted", async ({ kivora }) => {
  const { item_id } = storedPost(kivora, "Na segunda-feira");
  // The coordinates lack all four corners, and the update names no position, so every page of the
  // post is broken.
  const hotspots = JSON.stringify([{ actions: [], coords: {}, angle: 0 }]);
  kivora.service.db.run("UPDATE item_page SET hotspots = @hotspots WHERE item_id = @item_id", {
    item_id,
    hotspots,
  });
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}/display/approved`);
  await findPost(page, "First we put the bean").waitFor();
  const broken = findPost(page, "This post can't be shown.");
  await scrollTo(broken);
  await broken.getByRole("button", { name: "Delete Post" }).click();
  // Names match in part unless they are exact, so this could also find Delete Post.
  await page.getByRole("button", { name: "Delete", exact: true }).click();
  await broken.waitFor({ state: "detached" });
  await page.getByRole("article").first().waitFor();
});
