/**
 * Held sideways, a phone has its camera beside the page, and the browser keeps all of Kivora clear of that. Upright the page
 * reaches down to the lower edge, where the phone draws a line: what stands there leaves room for it, by
 * `safe-area-inset-bottom`, which browsers only tell such pages.
 */
const sideways = matchMedia("(min-aspect-ratio: 3/2) and (max-height: 500px)");

function fitPage(): void {
  const viewport = document.querySelector<HTMLMetaElement>("meta[name=viewport]")!;
  viewport.content = `width=device-width, initial-scale=1, viewport-fit=${sideways.matches ? "auto" : "cover"}`;
}

fitPage();
sideways.addEventListener("change", fitPage);
