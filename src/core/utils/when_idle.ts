/** Runs what can wait once the browser has nothing better to do; at once in browsers that don't tell. */
export function whenIdle(callback: () => void): void {
  if ("requestIdleCallback" in globalThis) requestIdleCallback(callback);
  else callback();
}
