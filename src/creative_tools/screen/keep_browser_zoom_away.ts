const MOVE_ONLY = "pan-x pan-y";

/**
 * Two fingers and the wheel zoom the page of the post, never that of the browser: its buttons could slide out of sight,
 * and nothing here would bring them back. Answers the function that allows it again.
 */
export function keepBrowserZoomAway(): () => void {
  const { style } = document.documentElement;
  const { touchAction } = style;
  // Pickers and dialogs lie outside of the editor.
  style.touchAction = MOVE_ONLY;
  undoZoom();
  document.addEventListener("wheel", onWheel, { passive: false });
  return () => {
    style.touchAction = touchAction;
    document.removeEventListener("wheel", onWheel);
  };
}

function onWheel(event: WheelEvent): void {
  if (event.ctrlKey) event.preventDefault();
}

/** The screen before may have been enlarged. Browsers go back to the size that a page asks for when it asks for another. */
function undoZoom(): void {
  const viewport = document.querySelector<HTMLMetaElement>("meta[name=viewport]");
  if (!viewport || (visualViewport?.scale ?? 1) <= 1) return;
  const { content } = viewport;
  viewport.content = "width=device-width, initial-scale=1.0001, maximum-scale=1.0001";
  requestAnimationFrame(() => (viewport.content = content));
}
