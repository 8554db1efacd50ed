import { parentPort } from "node:worker_threads";
import { PdfPages } from "./pdf_pages";
import type { PdfSteps } from "./pdf_writer";

parentPort!.on("message", async ({ title, steps }: { title: string; steps: PdfSteps }) => {
  const pages = await PdfPages.start(title);
  for (const [name, ...values] of steps) {
    await (pages[name] as (...values: unknown[]) => unknown).apply(pages, values);
  }
  const bytes = await pages.finish();
  parentPort!.postMessage(bytes, [bytes.buffer as ArrayBuffer]);
});
