import "@fontsource/bangers/400.css";
import "@fontsource/dm-serif-text/400.css";
import "@fontsource/lobster-two/400.css";
import "@fontsource/oswald/400.css";
import "@fontsource/poppins/700.css";
import "@fontsource/quicksand/400.css";
import { CanvasFonts, fontWeightOf } from "./canvas_fonts";
import { whenFontsAreThere } from "./missing_fonts";

const MAX_WAIT_MS = 3000;

/**
 * Resolves when text in these fonts can be drawn. It always resolves: what hasn't come after three seconds is drawn in
 * a font that is there, rather than not at all.
 */
export async function fetchCanvasFonts(families: readonly string[]): Promise<void> {
  // The only fonts that pages can have: a family named in a page is never asked for anywhere else.
  const known = CanvasFonts.allFonts.filter((name) => families.includes(name));
  // Question cards and response frames write in the font of the app.
  const fonts = [...known.map((name) => `${fontWeightOf(name)} 16px "${name}"`), '700 16px "Nunito"'];
  // Browsers say that fonts are ready only once they have drawn the page again.
  if (fonts.every((font) => document.fonts.check(font))) return;
  // Not every browser says when a file doesn't come.
  for (const font of fonts) document.fonts.load(font).catch(() => {});
  await Promise.race([
    whenFontsAreThere(),
    new Promise((resolve) => {
      setTimeout(resolve, MAX_WAIT_MS);
    }),
  ]);
}
