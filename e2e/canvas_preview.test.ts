/*
 * Renders a page with its question as a still picture on a canvas and checks it by single pixels,
 * size and the question store. The store has to stay empty, since a preview must not register its
 * questions with the open post.
 */
import { expect, test } from "./workbench";
import type { PreviewWorkbench } from "./workbench/canvas/preview";

declare const window: Window & PreviewWorkbench;

test("a preview shows a page with its answers, and leaves the open post alone", async ({ workbench }) => {
  const page = await workbench.open("canvas/preview.tsx");
  const canvas = page.locator("canvas");
  /** The colours of a chosen option and of the paper beside the card. */
  const colors = () =>
    canvas.evaluate((element: HTMLCanvasElement) => {
      const pixel = (x: number, y: number) => [...element.getContext("2d")!.getImageData(x, y, 1, 1).data];
      return [pixel(350, 270), pixel(20, 200)];
    });
  await expect.poll(colors).toEqual([
    [0, 75, 122, 255],
    [213, 243, 208, 255],
  ]);
  expect(await canvas.boundingBox()).toMatchObject({ width: 450, height: 300 });
  expect(await page.evaluate(() => window.questionStore.getAllQuestions())).toEqual({});

  await page.evaluate(() => {
    const tall = { ...window.page, width: 800, height: 1200 };
    // The second call comes before the first can be awaited, so only the red page may remain.
    window.show(tall);
    window.show({ ...tall, objects: [], backgroundColor: "#ff0000" });
  });
  await expect.poll(colors).toEqual([
    [255, 0, 0, 255],
    [255, 0, 0, 255],
  ]);
  // Fitted to a width of 450, 800 by 1200 becomes 450 * 1200 / 800 = 675 high.
  expect([await canvas.count(), (await canvas.boundingBox())?.height]).toEqual([1, 675]);
});
