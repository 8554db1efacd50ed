const STYLE_ID = "kv-ios-dynamic-type-styles";

/** Follows the size of text that the person has chosen for the whole device. */
export function zoomPage({ zoom }: { zoom?: number }): void {
  if (!zoom) return;
  document.getElementById(STYLE_ID)?.remove();
  const { style: variables } = document.documentElement;
  // `--windowHeight` and `--windowWidth` follow it.
  variables.setProperty("--pageZoom", String(zoom));
  // The whole page grows, and its letters with it. Safari would leave the lines as high as before.
  variables.setProperty("--px", zoom === 1 ? "" : "1px");
  if (zoom === 1) return;
  const style = document.createElement("style");
  style.id = STYLE_ID;
  style.textContent = `body { zoom: ${zoom}; }html { font-size: ${Math.trunc(100 * zoom)}%; }`;
  document.body.append(style);
  measureWindow();
}

let isMeasured = false;

/**
 * Safari enlarges no part of the window along with the letters, others do. As lengths the sizes of the window are worked
 * out above the body, where all agree. Pages that nobody enlarges are spared the work of handing them down.
 */
function measureWindow(): void {
  if (isMeasured) return;
  isMeasured = true;
  for (const name of ["--windowHeight", "--windowWidth"]) {
    CSS.registerProperty({ name, syntax: "<length>", inherits: true, initialValue: "0px" });
  }
}
