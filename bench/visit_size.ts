import { askUnwatchedPage } from "./unwatched_page";

/**
 * Kilobytes of script and styles, as they travel, that a first visitor waits for: what has arrived when the page first
 * holds an element that the selector finds. What a quiet page fetches ahead doesn't count.
 */
export async function sizeUntilShown(url: string, selector: string): Promise<number> {
  const script = `window.arrival = new Promise((done) => new MutationObserver((_, watch) => {
    if (!document.querySelector(${JSON.stringify(selector)})) return;
    watch.disconnect();
    const files = performance.getEntriesByType("resource").filter(({ name }) => /\\.(js|css)$/.test(name));
    done(files.reduce((sum, { encodedBodySize }) => sum + encodedBodySize, 0));
  }).observe(document, { childList: true, subtree: true }))`;
  return (await askUnwatchedPage<number>({ url, slowdown: 1, script }, "arrival")) / 1024;
}
