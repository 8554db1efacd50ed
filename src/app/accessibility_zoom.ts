const STYLE_ID = "kv-ios-dynamic-type-styles";

/** Follows the size of text that the person has chosen for the whole device. */
export function zoomPage({ zoom }: { zoom?: number }): void {
  if (!zoom) return;
  document.getElementById(STYLE_ID)?.remove();
  // `--windowHeight` follows it.
  document.documentElement.style.setProperty("--pageZoom", String(zoom));
  if (zoom === 1) return;
  const style = document.createElement("style");
  style.id = STYLE_ID;
  style.textContent = `body { zoom: ${zoom}; }html { font-size: ${Math.trunc(100 * zoom)}%; }`;
  document.body.append(style);
}
