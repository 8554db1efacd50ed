import type { Locator } from "playwright-core";

const GAP_S = 0.2;

/** As children do who mean one tap. The browser is told when they were: a busy machine would make two of them. */
export async function tapTwice(control: Locator): Promise<void> {
  const page = control.page();
  const { x, y, width, height } = (await control.boundingBox())!;
  const point = { x: x + width / 2, y: y + height / 2 };
  const devTools = await page.context().newCDPSession(page);
  const start = Date.now() / 1000;
  for (const timestamp of [start, start + GAP_S]) {
    await devTools.send("Input.dispatchTouchEvent", { type: "touchStart", touchPoints: [point], timestamp });
    await devTools.send("Input.dispatchTouchEvent", { type: "touchEnd", touchPoints: [], timestamp });
  }
  await devTools.detach();
}
