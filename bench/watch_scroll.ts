import type { CDPSession, Page } from "playwright-core";
import sharp from "sharp";

const SECONDS = 5;
const FRAME_MS = 1000 / 60;
/** The frame's bar lies over the top of the page. */
const BAR = 80;
/** Higher than what lies between two posts. */
const GAP = 40;

interface Scrolled {
  /** Of 60 frames a second, in percent. */
  missed: number;
  /** How much of the window's height showed nothing, in percent of all frames. */
  empty: number;
  /** For so long a press goes unheard, in milliseconds. */
  longestTask: number;
}

/**
 * Scrolls on at a steady speed, in pixels a second, and looks at the pictures that the browser shows meanwhile. The
 * page's own clock, `requestAnimationFrame`, wouldn't tell: browsers move a page without asking it. A busy page neither
 * stops the list nor slows it down; what one sees instead are places that it hasn't filled yet.
 */
export async function watchScroll(page: Page, devTools: CDPSession, speed: number): Promise<Scrolled> {
  const column = await page.evaluate(showGaps);
  const { pictures, missed } = await filmScroll(devTools, {
    x: column,
    y: 400,
    yDistance: -speed * SECONDS,
    speed,
  });
  let empty = 0;
  for (const jpeg of pictures) empty += await measureGaps(jpeg, column, page.viewportSize()!.width);
  return {
    missed,
    empty: (100 * empty) / pictures.length,
    longestTask: await page.evaluate(() => Math.max(0, ...window.longTasks.splice(0))),
  };
}

interface ScrollGesture {
  x: number;
  y: number;
  xDistance?: number;
  yDistance?: number;
  speed: number;
}

/** What the browser shows meanwhile, and how many of 60 frames a second it misses, in percent. */
export async function filmScroll(
  devTools: CDPSession,
  gesture: ScrollGesture,
): Promise<{ pictures: Buffer[]; missed: number }> {
  const pictures: { time: number; jpeg: Buffer }[] = [];
  const take = ({ value }: { value: object[] }) => {
    for (const event of value as { name: string; ts: number; args: { snapshot: string } }[]) {
      if (event.name !== "Screenshot") continue;
      pictures.push({ time: event.ts / 1000, jpeg: Buffer.from(event.args.snapshot, "base64") });
    }
  };
  devTools.on("Tracing.dataCollected", take);
  await devTools.send("Tracing.start", { categories: "disabled-by-default-devtools.screenshot" });
  await devTools.send("Input.synthesizeScrollGesture", {
    ...gesture,
    gestureSourceType: "mouse",
  });
  const isComplete = new Promise((resolve) => devTools.once("Tracing.tracingComplete", resolve));
  await devTools.send("Tracing.end");
  await isComplete;
  devTools.off("Tracing.dataCollected", take);

  // The first and the last ones show the page at rest.
  const moving = pictures.slice(3, -3);
  let missed = 0;
  for (const [index, { time }] of moving.slice(1).entries()) {
    missed += Math.max(0, Math.round((time - moving[index]!.time) / FRAME_MS) - 1);
  }
  return { pictures: moving.map(({ jpeg }) => jpeg), missed: (100 * missed) / (moving.length + missed) };
}

/** The share of the window's height in which the column shows nothing but the colour behind the posts. */
async function measureGaps(jpeg: Buffer, column: number, pageWidth: number): Promise<number> {
  const { data, info } = await sharp(jpeg).raw().toBuffer({ resolveWithObject: true });
  const scale = info.width / pageWidth;
  let empty = 0;
  let run = 0;
  for (let row = Math.ceil(BAR * scale); row <= info.height; row++) {
    const place = (row * info.width + Math.round(column * scale)) * info.channels;
    const [red = 0, green = 255, blue = 0] = data.subarray(place, place + 3);
    if (row < info.height && red > 200 && green < 80 && blue > 200) run++;
    else {
      if (run > GAP * scale) empty += run;
      run = 0;
    }
  }
  return empty / (info.height - BAR * scale);
}

/* What follows runs in the browser. */

declare global {
  interface Window {
    longTasks: number[];
  }
}

/** Gives the page a loud colour wherever no post is, and answers where the column of posts lies. */
function showGaps(): number {
  const post = document.querySelector("article")!;
  for (let element = post.parentElement; element; element = element.parentElement) {
    element.style.background = "magenta";
  }
  if (!window.longTasks) {
    window.longTasks = [];
    new PerformanceObserver((list) => {
      window.longTasks.push(...list.getEntries().map(({ duration }) => duration));
    }).observe({ type: "longtask" });
  }
  const { left, width } = post.getBoundingClientRect();
  return left + width / 2;
}
