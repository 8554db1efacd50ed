import { cache } from "fabric";
import { fetchCanvasFonts } from "./fetch_canvas_fonts";

/** For whoever then draws text. */
export async function loadCanvasFonts(families: readonly string[]): Promise<void> {
  await fetchCanvasFonts(families);
  // Widths that were measured in a stand-in font don't fit any more.
  cache.clearFontCache();
}
