import { CanvasFonts, fontWeightOf } from "./canvas_fonts";

const MAX_WAIT_MS = 3000;

// The only fonts that pages can have: a family named in a page is never asked for anywhere else.
const bundledFonts: Record<string, () => Promise<unknown>> = {
  [CanvasFonts.classicFont]: () => import("@fontsource/poppins/700.css"),
  [CanvasFonts.newspaperFont]: () => import("@fontsource/dm-serif-text/400.css"),
  [CanvasFonts.featherFont]: () => import("@fontsource/quicksand/400.css"),
  [CanvasFonts.comicFont]: () => import("@fontsource/bangers/400.css"),
  [CanvasFonts.scriptFont]: () => import("@fontsource/lobster-two/400.css"),
  [CanvasFonts.narrowFont]: () => import("@fontsource/oswald/400.css"),
};

/**
 * Resolves when text in these fonts can be drawn. It always resolves: what hasn't come after three seconds is drawn in
 * a font that is there, rather than not at all.
 */
export async function fetchCanvasFonts(families: readonly string[]): Promise<void> {
  const loads = [...new Set(families)].filter((name) => Object.hasOwn(bundledFonts, name)).map(loadFont);
  // Question cards and response frames write in the font of the app.
  loads.push(document.fonts.load('700 16px "Nunito"'));
  await Promise.race([
    Promise.allSettled(loads),
    new Promise((resolve) => {
      setTimeout(resolve, MAX_WAIT_MS);
    }),
  ]);
}

async function loadFont(name: string): Promise<FontFace[]> {
  await bundledFonts[name]();
  return document.fonts.load(`${fontWeightOf(name)} 16px "${name}"`);
}
