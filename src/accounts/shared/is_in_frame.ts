/** Learning platforms show the page inside their own. */
export function isInFrame(): boolean {
  return window.self !== window.top;
}
