/*
 * Replays the recorded steps of a document on a `PdfPages`, each awaited because it begins where
 * the last one ended, and posts the finished bytes back.
 */
import { parentPort } from "node:worker_threads";
import { heightOfText, PdfPages, type TextStyle } from "./pdf_pages";
import type { PdfSteps } from "./pdf_writer";

parentPort!.on("message", async ({ title, steps }: { title: string; steps: PdfSteps }) => {
  const pages = await PdfPages.start(title);
  for (const [place, [name, ...values]] of steps.entries()) {
    // This is `below`, which depends on steps that the picture itself can't see.
    if (name === "picture") values[2] = heightOfWords(steps, place + 1);
    await (pages[name] as (...values: unknown[]) => unknown).apply(pages, values);
  }
  const bytes = await pages.finish();
  // The buffer is moved, not copied, so `bytes` can't be used here afterwards.
  parentPort!.postMessage(bytes, [bytes.buffer as ArrayBuffer]);
});

/** Those that belong to a picture: all up to whatever else comes. */
function heightOfWords(steps: PdfSteps, start: number): number {
  let [height, space] = [0, 0];
  for (let place = start; place < steps.length; place++) {
    const [name, value, style] = steps[place]!;
    if (name === "space") space += value as number;
    else if (name === "text") height += heightOfText(value as string, style as TextStyle);
    else break;
  }
  // Spaces alone reserve nothing: without words, the picture keeps its size.
  return height && height + space;
}
