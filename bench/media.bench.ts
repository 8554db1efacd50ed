/*
 * Measures two media jobs in a real browser with a slowed processor: turning a long voice
 * recording into MP3, and filming a canvas while somebody draws on it. `withPiece` builds a small
 * page, serves it from a service of its own and hands it to a measuring function. `convert` and
 * `filmWhileDrawing` are sent into that page by `page.evaluate`, so they can use only their
 * arguments, each other's globals on `window` and what the browser offers, not the constants or
 * imports up here.
 */
import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { buildPiece } from "../e2e/build_piece";
import type { EditorWorkbench } from "../e2e/workbench/canvas/editor";
import type { ScreenWorkbench } from "../e2e/workbench/media/screen";
import type {} from "../e2e/workbench/media/voices";
import { startServer } from "../service/server";
import type { Bench, BenchedKivora } from "./bench";

declare const window: Window & EditorWorkbench & ScreenWorkbench;

const SLOWDOWN = 4;
const FIVE_MINUTES = 300;

export default {
  name: "Recordings on a slow tablet",
  async run(kivora) {
    const { inWorker, lostFrames, onPage } = await withPiece(kivora, "media/voices.tsx", (page) =>
      page.evaluate(convert, FIVE_MINUTES),
    );
    const frameTime = await withPiece(kivora, "media/screen.tsx", (page) => page.evaluate(filmWhileDrawing));
    return [
      { what: "Five minutes of voice become MP3", value: inWorker, unit: "s", limit: 10 },
      { what: "… frames that the page loses meanwhile", value: lostFrames, unit: "", limit: 0 },
      // Only the page's own thread can be slowed down.
      { what: "… as long as a slow processor takes", value: onPage, unit: "s", limit: 10 },
      // 25 frames a second.
      { what: "A frame of the film of a page, while drawing", value: frameTime, unit: "ms", limit: 40 },
    ];
  },
} satisfies Bench;

/**
 * Gives `measure` a fresh page with the built piece on it and answers what it returns. Page,
 * service and both folders last only for this one call.
 */
async function withPiece<Result>(
  { browser }: BenchedKivora,
  piece: string,
  measure: (page: Page) => Promise<Result>,
): Promise<Result> {
  const folder = await buildPiece(piece);
  const dataFolder = await mkdtemp(join(tmpdir(), "kivora-data-"));
  const service = await startServer({ port: 0, dataFolder }, { page: folder });
  const page = await browser.newPage({ viewport: { width: 1024, height: 768 } });
  try {
    // The runner of these files names functions through a helper of its own, also those that run in the page.
    await page.addInitScript("window.__name = (named) => named; window.isReady = true");
    await page.goto(`${service.url}/#nothing`);
    // `isReady` is set by the script above before the page's own scripts run. The wait therefore
    // ends once something has been drawn into the root element.
    await page.waitForFunction(() => window.isReady && document.getElementById("root")!.hasChildNodes());
    const devTools = await page.context().newCDPSession(page);
    // The processor is slowed only after the piece has been drawn, so loading it isn't held up.
    await devTools.send("Emulation.setCPUThrottlingRate", { rate: SLOWDOWN });
    return await measure(page);
  } finally {
    // The page goes first and the service second, so nobody uses the folders any more when they
    // are removed.
    await page.close();
    await service.stop();
    for (const each of [folder, dataFolder]) await rm(each, { recursive: true });
  }
}

// What follows runs in the browser.

async function convert(seconds: number) {
  const rate = 48_000;
  // Two sines multiplied give a tone that swells and fades. Its peak of 9000 stays well inside the
  // 16-bit range, which ends at 32,767.
  const second = Int16Array.from({ length: rate }, (_, at) => 9000 * Math.sin(at / 40) * Math.sin(at / 9000));
  // The same second is repeated by reference: 300 times 48,000 samples make 14,400,000 without 300
  // separate arrays to fill.
  const voice = window.createWavFile(Array<typeof second>(seconds).fill(second), rate);
  const time = async (work: Promise<unknown>) => {
    const start = performance.now();
    await work;
    return (performance.now() - start) / 1000;
  };
  // The first one loads the encoder.
  await window.transcodeToMp3(window.createWavFile([second], rate), rate);

  const frames: number[] = [];
  let isConverting = true;
  // Notes the time of each frame and asks for the next one until the conversion is over.
  const noteFrame = (at: number) => {
    frames.push(at);
    if (isConverting) requestAnimationFrame(noteFrame);
  };
  requestAnimationFrame(noteFrame);
  const inWorker = await time(window.transcodeToMp3(voice, rate));
  isConverting = false;
  // How many frames a screen with 60 a second would have shown between the first and the last one
  // noted. If they lie 1000 ms apart, that is 60 + 1 = 61, and with 58 noted, 3 were lost. A
  // faster screen notes more than expected, which the `Math.max` below turns into 0.
  const expected = Math.round((frames.at(-1)! - frames[0]!) / (1000 / 60)) + 1;
  const onPage = await time(window.convertWavToMp3(voice, rate));
  return { inWorker, lostFrames: Math.max(expected - frames.length, 0), onPage };
}

async function filmWhileDrawing(): Promise<number> {
  const { recorder, session, recordings } = window.createSession();
  const surface = window.editor.scene.canvas.upperCanvasEl;
  recorder.setCanvas(window.editor.scene.canvas);
  await session.start();
  const send = (target: EventTarget, name: string, x: number, y: number) =>
    target.dispatchEvent(
      new PointerEvent(`pointer${name}`, { clientX: x, clientY: y, bubbles: true, isPrimary: true }),
    );
  // Ten wavy lines of 120 moves each. With one frame awaited for every three moves, a line takes
  // 40 frames and the drawing 400.
  for (let line = 0; line < 10; line++) {
    send(surface, "down", 50, 50 + line * 50);
    for (let move = 0; move < 120; move++) {
      send(document, "move", 50 + move * 6, 50 + line * 50 + 20 * Math.sin(move / 5));
      // As a finger does it: several moves between two frames.
      if (move % 3 === 0) await new Promise(requestAnimationFrame);
    }
    send(document, "up", 770, 50 + line * 50);
  }
  await session.stop();
  const [{ assetUrl, duration }] = recordings;
  const video = document.createElement("video");
  // Browsers let a muted video play without a touch by the user.
  video.muted = true;
  video.src = assetUrl;
  await video.play();
  // The number of frames is complete only when the film has been played to its end.
  await new Promise((end) => video.addEventListener("ended", end));
  // Milliseconds per frame: a film of 10 seconds with 250 frames gives 40.
  return (duration! * 1000) / video.getVideoPlaybackQuality().totalVideoFrames;
}
