import type { Locator, Page } from "playwright-core";
import { pass } from "./post_page";

/**
 * Presses that follow each other as those of children do who mean one. The browser is told when they were: a busy
 * machine would make several of them. A page with a clock of its own doesn't hear of it.
 */

interface Place {
  x: number;
  y: number;
}

const GAP_S = 0.1;
/** Long enough for the page to show what the first one has done. */
const REDRAWN_MS = 40;

export async function tapFast(
  page: Page,
  x: number,
  y: number,
  times = 2,
  start = Date.now() / 1000,
  /** How far the finger moves before it is lifted. */
  slip = 0,
): Promise<void> {
  const devTools = await page.context().newCDPSession(page);
  for (let tap = 0; tap < times; tap++) {
    const timestamp = start + tap * GAP_S;
    await devTools.send("Input.dispatchTouchEvent", {
      type: "touchStart",
      touchPoints: [{ x, y }],
      timestamp,
    });
    if (slip) {
      const touchPoints = [{ x: x + slip, y }];
      await devTools.send("Input.dispatchTouchEvent", { type: "touchMove", touchPoints, timestamp });
    }
    await devTools.send("Input.dispatchTouchEvent", { type: "touchEnd", touchPoints: [], timestamp });
  }
  await devTools.detach();
}

export async function tapTwice(control: Locator): Promise<void> {
  const { x, y } = await middleOf(control);
  await tapFast(control.page(), x, y);
}

/** A double click. */
export async function clickTwice(control: Locator): Promise<void> {
  await clickTwiceAt(control.page(), await middleOf(control));
}

export async function clickTwiceAt(page: Page, place: Place): Promise<void> {
  const devTools = await page.context().newCDPSession(page);
  const send = (type: "mouseMoved" | "mousePressed" | "mouseReleased", clickCount = 0) =>
    devTools.send("Input.dispatchMouseEvent", {
      ...place,
      type,
      clickCount,
      timestamp: start + clickCount * GAP_S,
      ...(clickCount > 0 && { button: "left", buttons: type === "mousePressed" ? 1 : 0 }),
    });
  const start = Date.now() / 1000;
  await send("mouseMoved");
  for (const clickCount of [1, 2]) {
    await send("mousePressed", clickCount);
    await send("mouseReleased", clickCount);
    if (clickCount === 1) await pass(page, REDRAWN_MS);
  }
  await devTools.detach();
}

export async function middleOf(control: Locator): Promise<Place> {
  // Once it stands still and nothing lies over it. A click on trial would count as the press before.
  await control.hover({ trial: true });
  const { x, y, width, height } = (await control.boundingBox())!;
  return { x: x + width / 2, y: y + height / 2 };
}
