/*
 * Measures in a real browser how long fifty uploads at once take to be granted and to finish, how
 * much memory they cost, and how quickly a second batch stops. The files go through a file input
 * that is all the page's body holds, and the bundled page script drives the uploader. All steps
 * share that page, so the batch to cancel starts only after the first one has gone up.
 */
import { mkdirSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import type { Browser } from "playwright-core";
import { bundle } from "../e2e/bundle";
// Only its types: the module runs in the page.
import type {} from "../e2e/uploader_page";
import { DEMO } from "../service/people/demo";
import { startSession } from "../service/sessions";
import type { Bench } from "./bench";

const FILES = 50;
const BYTES = 5_000_000;
/**
 * In statm the kernel counts memory in pages, not bytes: 1000 pages make 4,096,000 bytes.
 */
const PAGE_SIZE = 4096;

/** A whole class hands in its photos at once. */
export default {
  name: "Uploads",
  async run({ browser, service, url }) {
    const folder = join(service.settings.dataFolder, "chosen_files");
    mkdirSync(folder);
    const files = Array.from({ length: FILES }, (_, index) => join(folder, `${index}.jpg`));
    for (const file of files) writeFileSync(file, Buffer.alloc(BYTES, 1));

    const page = await browser.newPage({ baseURL: url });
    await page.goto("/assets/none");
    await page.addScriptTag({ content: await bundle("e2e/uploader_page.ts") });
    const token = startSession(service, { personId: DEMO.teacher, method: "password" });
    await page.evaluate(([authToken, id]) => uploads.signIn(authToken!, id!), [token, DEMO.teacher]);
    await page.evaluate(() => (document.body.innerHTML = "<input type=file multiple>"));
    await page.setInputFiles("input", files);
    // Runs in the page, where the File objects live. It reads the input anew, so the second call
    // uploads the same files again.
    const start = () => uploads.start([...document.querySelector("input")!.files!]);

    // Taken after the files are chosen, so that only what the uploads add counts.
    const before = await memoryOf(browser);
    let peak = before;
    const begin = performance.now();
    await page.evaluate(start);
    await page.waitForFunction(() => uploads.uploader.getActiveUploads().every(Boolean));
    const granted = performance.now() - begin;
    while (
      await page.evaluate((count) => Object.keys(uploads.uploader.getSignedURLs()).length < count, FILES)
    ) {
      // One NaN makes the peak NaN for good, so systems other than Linux report no number.
      peak = Math.max(peak, await memoryOf(browser));
      await page.waitForTimeout(20);
    }
    const uploaded = performance.now() - begin;

    await page.evaluate(start);
    await page.waitForFunction(() => uploads.uploader.getProgressTrackerForCurrentUploads()().loaded > 0);
    const cancelled = await page.evaluate(async () => {
      const cancelledAt = performance.now();
      // Collected before the map is cleared. An upload that rejected instead of ending quietly
      // would make the whole run fail.
      const running = Promise.all(uploads.uploader.getActiveUploads() as Promise<void>[]);
      uploads.uploader.clearFileUploadMap();
      await running;
      return performance.now() - cancelledAt;
    });
    await page.close();
    return [
      { what: `${FILES} files of 5 MB: all granted`, value: granted, unit: "ms", limit: 1000 },
      { what: `${FILES} files of 5 MB: all up`, value: uploaded / 1000, unit: "s" },
      {
        what: "Memory that the browser takes for them",
        value: (peak - before) / 1e6,
        unit: "MB",
        limit: 100,
      },
      { what: "Cancelled", value: cancelled, unit: "ms", limit: 100 },
    ];
  },
} satisfies Bench;

/** Of all processes of the browser: uploads pass through several. Only Linux tells it. */
async function memoryOf(browser: Browser): Promise<number> {
  if (process.platform !== "linux") return NaN;
  const devTools = await browser.newBrowserCDPSession();
  const { processInfo } = await devTools.send("SystemInfo.getProcessInfo");
  await devTools.detach();
  return processInfo.reduce((sum, { id }) => {
    // The second and third fields are resident and shared pages. Without the subtraction, memory
    // that processes share would count once for each of them.
    const [, resident, shared] = readFileSync(`/proc/${id}/statm`, "utf8").split(" ").map(Number);
    return sum + (resident! - shared!) * PAGE_SIZE;
  }, 0);
}
