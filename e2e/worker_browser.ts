import { test as base } from "vitest";
import { launchBrowser } from "./chromium";

/** Each worker has a browser of its own: one for all would pass everything through a single thread. */
export const test = base.extend("browser", { scope: "worker" }, async ({}, { onCleanup }) => {
  const browser = await launchBrowser();
  onCleanup(() => browser.close());
  return browser;
});
