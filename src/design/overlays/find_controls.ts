const CONTROLS = [
  "a[href]",
  "area[href]",
  ":is(input, button, select, textarea):not(:disabled)",
  "iframe",
  "object",
  "embed",
  "audio[controls]",
  "[tabindex]:not(:disabled)",
  '[contenteditable]:not([contenteditable="false"])',
]
  .map((selector) => `${selector}:not([tabindex="-1"])`)
  .join();

/** What the Tab key reaches within an element, in this order, and what else the selector names. */
export function findControls(holder: Element, others?: string): HTMLElement[] {
  const found = holder.querySelectorAll<HTMLElement>(others ? `${CONTROLS}, ${others}` : CONTROLS);
  return [...found].filter(
    (element) =>
      element.getClientRects().length > 0 &&
      getComputedStyle(element).visibility === "visible" &&
      !element.closest("[inert]"),
  );
}
