/*
 * Runs the uploader in a browser page against a live service, to see that broken uploads can be
 * finished and that given-up ones end. The page script is bundled once, put into a page by
 * `openUploader` and reached there as the global `uploads`. Functions handed to `evaluate` and
 * `waitForFunction` run in the page, so values of this module have to be passed in as arguments.
 */
import { DEMO } from "../service/people/demo";
import { startSession } from "../service/sessions";
import { bundle } from "./bundle";
import { expect, test, type Kivora } from "./kivora";
import { startRelay } from "./relay";
// Only its types: the module runs in the page.
import type {} from "./uploader_page";

const script = await bundle("e2e/uploader_page.ts");
const MEGABYTE = 1_000_000;

/** A signed-in page without the app around the uploader, on a connection slow enough to break off. */
async function openUploader(kivora: Kivora, baseURL = kivora.url) {
  const page = await kivora.open("/assets/none", { baseURL });
  const devTools = await page.context().newCDPSession(page);
  // At four million bytes a second the five million of the first test take about 1.25 seconds,
  // which leaves time to break off; -1 sets no limit on downloads.
  await devTools.send("Network.emulateNetworkConditions", {
    offline: false,
    latency: 5,
    downloadThroughput: -1,
    uploadThroughput: 4 * MEGABYTE,
  });
  await page.addScriptTag({ content: script });
  const authToken = startSession(kivora.service, { personId: DEMO.teacher, method: "password" });
  await page.evaluate(([token, id]) => uploads.signIn(token!, id!), [authToken, DEMO.teacher]);
  return page;
}

/**
 * `every` is true of an empty list too, so the bytes already sent prove that something has
 * started.
 */
const isUnderWay = () =>
  uploads.uploader.getActiveUploads().every(Boolean) &&
  uploads.uploader.getProgressTrackerForCurrentUploads()().loaded > 500_000;

/** What the service holds of each file: its size and the byte that fills it. */
const readUploaded = async (assetUrls: string[]) => {
  const signed = uploads.uploader.getSignedURLs();
  return Promise.all(
    assetUrls.map(async (assetUrl) => {
      const bytes = new Uint8Array(await (await fetch(signed[assetUrl]!.signedS3URL)).arrayBuffer());
      return [bytes.length, bytes.at(-1)];
    }),
  );
};

test.for(["service", "connection"])(
  "uploads end whole though the %s breaks off halfway",
  async (what, { kivora }) => {
    const relay = await startRelay(kivora);
    const page = await openUploader(kivora, relay.url);
    const assetUrls = await page.evaluate(
      (sizes) => uploads.start(uploads.makeFiles(sizes)),
      [3 * MEGABYTE, 2 * MEGABYTE],
    );
    await page.waitForFunction(isUnderWay);
    await (what === "service" ? kivora.stopService() : relay.cut());
    // Both have to count as failed first, as the retry is asked for just once.
    await page.waitForFunction(() => uploads.uploader.getFailedUploadTasks().length === 2);
    await (what === "service" ? kivora.startService() : relay.mend());
    await page.evaluate(() => Promise.all(uploads.uploader.retryUnsuccessfulUploads()));
    expect(await page.evaluate(readUploaded, assetUrls)).toEqual([
      [3 * MEGABYTE, 1],
      [2 * MEGABYTE, 2],
    ]);
    relay.stop();
  },
);

test("a post that is given up takes its uploads along", async ({ kivora }) => {
  const page = await openUploader(kivora);
  await page.evaluate((sizes) => uploads.start(uploads.makeFiles(sizes)), [3 * MEGABYTE, 3 * MEGABYTE]);
  await page.waitForFunction(isUnderWay);
  const left = await page.evaluate(async () => {
    const { uploader } = uploads;
    // The promises are taken before the clearing, which is to empty the list; awaiting them shows
    // that they settle without an error.
    const running = Promise.all(uploader.getActiveUploads() as Promise<void>[]);
    uploader.clearFileUploadMap();
    await running;
    return [uploader.getActiveUploads(), uploader.getUnsuccessfulUploadTasks()];
  });
  expect(left).toEqual([[], []]);
});
