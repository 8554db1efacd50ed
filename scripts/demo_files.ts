// Makes the files of the demo posts, which the service takes from service/journal/demo/files: the pages as the real
// canvas draws them, a drawing being drawn as a video, a tune on a xylophone, and a PDF. Also the film for new
// teachers, which every page has.
// Run it after a change of the drawings: npx tsx scripts/demo_files.ts
import { readFile, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { chromium, type Page } from "playwright-core";
import sharp from "sharp";
import { createMp3Encoder } from "wasm-media-encoders";
import { bundle } from "../e2e/bundle";
import { findChromium } from "../e2e/chromium";
import type { EditorWorkbench } from "../e2e/workbench/canvas/editor";
import type { Stroke } from "../service/journal/demo/crayon";
import { DRAWINGS, drawFlowerBed, drawFriends, type Drawing } from "../service/journal/demo/drawings";
import { canvasOf } from "../service/journal/demo/pages";
import { PdfWriter } from "../service/files/pdf_writer";
import type { CanvasSceneData } from "../src/canvas/page_format/canvas_scene_data";

/**
 * Tells TypeScript of the `editor` that the bundled workbench puts on the browser's window. It is
 * used only inside functions that `page.evaluate` runs there.
 */
declare const window: Window & EditorWorkbench;

const root = join(import.meta.dirname, "..");
const FONT = join(root, "node_modules/@fontsource/poppins/files/poppins-latin-700-normal.woff2");
const PIXELS = 1200;
const WELCOME = "public/teacher_onboarding";

/**
 * Replaces a file of the same name. The size is rounded up: 12,345 bytes are shown as 13 kB.
 */
async function save(name: string, bytes: Uint8Array, folder = "service/journal/demo/files"): Promise<void> {
  await writeFile(join(root, folder, name), bytes);
  console.log(`${name}  ${Math.ceil(bytes.length / 1000)} kB`);
}

const browser = await chromium.launch({ executablePath: findChromium() });
try {
  const page = await browser.newPage({ viewport: { width: 1024, height: 768 } });
  await openEditor(page);
  for (const [name, draw] of Object.entries(DRAWINGS)) {
    // The function is sent to the browser as text and sees no variables of this script, so the
    // canvas goes along as an argument.
    const picture = await page.evaluate(
      async (canvas) => {
        await window.editor.open(canvas);
        return window.editor.scene.page.serialize()!.canvasData;
      },
      canvasOf(draw()) as CanvasSceneData,
    );
    // A data URL: its bytes stand in base64 after the comma.
    const bytes = Buffer.from(picture.split(",")[1]!, "base64");
    await save(
      `${name}.jpg`,
      await sharp(bytes).resize(PIXELS).jpeg({ quality: 74, mozjpeg: true }).toBuffer(),
    );
  }
  const kite = await film(page, { strokes: DRAWINGS.kite().crayon.strokes, width: 640, height: 480 });
  await save("kite.webm", kite.film);
  await makeWelcome(page);
} finally {
  await browser.close();
}
await save("flowerBed.jpg", await paint(drawFlowerBed(), 1600, 200));
await save("xylophone.mp3", await playTune());
await save("bean_diary.pdf", await writeDiary());

async function openEditor(page: Page): Promise<void> {
  // No server is needed: the route itself answers with a bare page.
  await page.route("http://localhost/", (route) =>
    route.fulfill({ contentType: "text/html", body: '<!doctype html><div id="root"></div>' }),
  );
  await page.goto("http://localhost/");
  const font = await readFile(FONT, "base64");
  await page.addStyleTag({
    content: `@font-face { font-family: Poppins; font-weight: 700; src: url(data:font/woff2;base64,${font}) }`,
  });
  // Declaring a font doesn't load it. Text drawn on a canvas before it is there would get another
  // font, also the words of the welcome film, which is made in this same page.
  await page.evaluate(() => document.fonts.load("700 24px Poppins"));
  const script = await bundle(join(root, "e2e/workbench/canvas/editor.tsx"));
  // tsx wraps named functions in calls of `__name`, and those sent through `page.evaluate` take
  // the calls along. The browser has no such function, so this one hands back what it gets.
  await page.addScriptTag({ content: `${script}\nwindow.__name = (named) => named;` });
}

/** For pictures of other shapes than a page. */
function paint({ crayon, background }: Drawing, width: number, height: number): Promise<Buffer> {
  // Each point is a pair that turns into "x,y" when joined: [[1, 2], [3, 4]] becomes "1,2 3,4".
  const lines = crayon.strokes.map(
    ({ points, color, width: thickness }) =>
      `<polyline points="${points.join(" ")}" stroke="${color}" stroke-width="${thickness}"/>`,
  );
  // Drawings have their origin in the middle, so 1600 by 200 gives a view box of "-800 -100 1600
  // 200".
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}"
    viewBox="${-width / 2} ${-height / 2} ${width} ${height}" fill="none" stroke-linecap="round" stroke-linejoin="round">
    ${lines.join("")}</svg>`;
  // JPEG knows no transparency, so the background has to be laid under the lines.
  return sharp(Buffer.from(svg)).flatten({ background }).jpeg({ quality: 74, mozjpeg: true }).toBuffer();
}

/** The film that greets new teachers, and the picture that stands before it. Every page has them, not only the demo. */
async function makeWelcome(page: Page): Promise<void> {
  const words = [
    ["Children show", "what they learn"],
    ["You see", "how they grow"],
    ["Families", "join in"],
  ];
  const { strokes } = drawFriends().crayon;
  const welcome = await film(page, { strokes, width: 1280, height: 720, type: "video/mp4", words });
  const picture = await sharp(welcome.picture).jpeg({ quality: 80, mozjpeg: true }).toBuffer();
  await save("teacher_onboarding_video_v1.mp4", welcome.film, WELCOME);
  await save("teacher_onboarding_video_thumb_v1.jpg", picture, WELCOME);
}

interface Film {
  strokes: Stroke[];
  width: number;
  height: number;
  type?: string;
  /** Shown in the middle, one after the other, when everything is drawn. */
  words?: string[][];
}

/** A drawing being drawn, and the picture that comes of it. */
async function film(page: Page, plan: Film): Promise<{ film: Buffer; picture: Buffer }> {
  // Only plain data passes between here and the browser, so film and picture come back as base64.
  const made = await page.evaluate(filmStrokes, plan);
  return { film: Buffer.from(made.film, "base64"), picture: Buffer.from(made.picture, "base64") };
}

/** Runs in the browser. */
async function filmStrokes({ strokes, width, height, type = "video/webm", words = [] }: Film) {
  const canvas = Object.assign(document.createElement("canvas"), { width, height });
  const context = canvas.getContext("2d")!;
  // The width always shows 800 units, with the origin in the middle. At 640 by 480 the scale is
  // 0.8 and all 600 units of height are seen; at 1280 by 720 it is 1.6, and only 450 are, from
  // -225 to 225.
  const scale = width / 800;
  context.setTransform(scale, 0, 0, scale, width / 2, height / 2);
  context.fillStyle = "#fffdf6";
  context.fillRect(-400, -300, 800, 600);
  context.lineCap = context.lineJoin = "round";
  const recorder = new MediaRecorder(canvas.captureStream(25), {
    mimeType: type,
    videoBitsPerSecond: 300_000,
  });
  const chunks: Blob[] = [];
  recorder.ondataavailable = ({ data }) => chunks.push(data);
  recorder.start();
  const wait = (milliseconds: number) => new Promise((done) => setTimeout(done, milliseconds));
  // Cuts the strokes into single lines. As `slice(1)` drops the first point, `index` points to the
  // one before `to`. A stroke of one point gives no line.
  const all = strokes.flatMap(({ points, color, width: lineWidth }) =>
    points.slice(1).map((to, index) => ({ from: points[index]!, to, color, lineWidth })),
  );
  // The recorder works in real time, so the waits make the length: 100 frames of 40 ms are about 4
  // seconds, and each entry of `words` adds 2.4.
  const frames = 100;
  for (let frame = 0; frame < frames; frame++) {
    // Spreads the lines evenly. Of 250, frame 0 draws 0 to 2 and frame 1 draws 3 and 4. Each end
    // is the next start, so none is left out or drawn twice.
    const [start, end] = [frame, frame + 1].map((part) => Math.round((part / frames) * all.length));
    for (const { from, to, color, lineWidth } of all.slice(start, end)) {
      context.strokeStyle = color;
      context.lineWidth = lineWidth;
      context.beginPath();
      context.moveTo(...from);
      context.lineTo(...to);
      context.stroke();
    }
    await wait(40);
  }
  // Taken before the words cover the middle of the drawing.
  const picture = canvas.toDataURL("image/png").split(",")[1]!;
  for (const lines of words) {
    // Wipes out the words before, but leaves the drawing around them.
    context.fillStyle = "#fffdf6";
    context.fillRect(-140, -60, 280, 120);
    context.fillStyle = "#333333";
    context.font = "700 32px Poppins";
    context.textAlign = "center";
    for (const [index, line] of lines.entries()) context.fillText(line, 0, index * 44 - 8);
    await wait(2400);
  }
  // The recorder hands over its last data before it reports the stop, so `chunks` is complete only
  // then.
  await new Promise((done) => {
    recorder.onstop = done;
    recorder.stop();
  });
  const bytes = new Uint8Array(await new Blob(chunks).arrayBuffer());
  // `btoa` wants a string with one character for each byte.
  return { film: btoa(Array.from(bytes, (byte) => String.fromCharCode(byte)).join("")), picture };
}

async function playTune(): Promise<Uint8Array> {
  const sampleRate = 44_100;
  const beat = 0.32;
  const notes = [0, 4, 7, 4, 9, 7, 4, 0, 2, 4, 2, 0];
  // Twelve notes of 0.32 s and one more second, in which the last can fade: 4.84 s.
  const samples = new Float32Array((notes.length * beat + 1) * sampleRate);
  for (const [index, note] of notes.entries()) {
    // Notes count semitones above 523.25 Hz: 12 would double it, and 9 gives about 880 Hz.
    const frequency = 523.25 * 2 ** (note / 12);
    const start = Math.round(index * beat * sampleRate);
    // Each note rings on to the end beneath the later ones, so samples are added up, not replaced.
    for (let sample = start; sample < samples.length; sample++) {
      const time = (sample - start) / sampleRate;
      const tone = Math.sin(2 * Math.PI * frequency * time) + 0.3 * Math.sin(8 * Math.PI * frequency * time);
      // A note starts at no more than 0.3 × 1.3 = 0.39 and falls to about 15 % within a beat. Even
      // all together stay below 0.46, well within the range of -1 to 1.
      samples[sample]! += 0.3 * tone * Math.exp(-6 * time);
    }
  }
  const encoder = await createMp3Encoder();
  encoder.configure({ sampleRate, channels: 1, bitrate: 64 });
  // The encoder hands out its own memory, which `finalize` may write over, so the first part is
  // copied before that call.
  return Buffer.concat([Buffer.from(encoder.encode([samples])), Buffer.from(encoder.finalize())]);
}

async function writeDiary(): Promise<Uint8Array> {
  const writer = new PdfWriter("Bean diary");
  // The folder that `save` writes to by default. The diary takes its pictures from there, so it
  // has to be written after the loop over the drawings.
  const picture = (name: string) => join(root, "service/journal/demo/files", `${name}.jpg`);
  writer.text("Our bean diary", { size: 24, weight: 700 });
  writer.space(12);
  writer.picture(picture("beanInJar"));
  writer.space(12);
  writer.text("Put a bean into a jar with wet paper. Draw what you see every Monday.", { size: 14 });
  writer.newPage();
  writer.text("What we found out", { size: 24, weight: 700 });
  writer.space(12);
  writer.picture(picture("beanGrows"));
  return writer.finish();
}
