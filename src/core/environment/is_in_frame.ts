/** Learning platforms show the page inside their own. */
export function isInFrame(): boolean {
  return typeof window !== "undefined" && window.self !== window.top;
}
