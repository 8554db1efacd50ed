/** As long as browsers may keep us from what is idle work between two pictures. */
const PAUSE_MS = 50;

/** Runs what can wait once the browser has nothing better to do. Safari doesn't tell: there it comes a moment later. */
export function whenIdle(callback: () => void): void {
  if ("requestIdleCallback" in globalThis) requestIdleCallback(callback);
  else setTimeout(callback, PAUSE_MS);
}
