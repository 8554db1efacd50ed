import { askUnwatchedPage, type Visit } from "./unwatched_page";

interface FirstSight {
  /** Milliseconds until it was drawn. */
  time: number;
  /** Kilobytes of script and styles that had arrived by then, as they travel. What a quiet page fetches ahead isn't among them. */
  size: number;
}

/** What a visitor waits for until the page shows an element that the selector finds. */
export function waitForSight(visit: Visit, selector: string): Promise<FirstSight> {
  // To look in each frame would be work for the page, too.
  const script = `window.sight = new Promise((done) => new MutationObserver((_, watch) => {
    if (!document.querySelector(${JSON.stringify(selector)})) return;
    watch.disconnect();
    const files = performance.getEntriesByType("resource").filter(({ name }) => /\\.(js|css)$/.test(name));
    const size = files.reduce((sum, { encodedBodySize }) => sum + encodedBodySize, 0) / 1024;
    requestAnimationFrame(() => done({ time: performance.now(), size }));
  }).observe(document, { attributeFilter: ["aria-disabled"], childList: true, subtree: true }))`;
  return askUnwatchedPage<FirstSight>({ ...visit, script }, "sight");
}
