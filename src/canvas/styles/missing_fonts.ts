import { loadOnDemand, waitForScript } from "../../core/utils/load_on_demand";

/** Raised on the page's fonts when a file has come after all. */
export const FONT_FETCHED = "fetched";

/** Files that didn't come, by the face that asked for them. */
const fetches = new Map<FontFace, Promise<void>>();
const fetched = new Set<FontFace>();

/** Of our own fonts: browser extensions bring some that never come. */
const failedFaces = () =>
  [...document.fonts].filter((face) => face.status === "error" && !fetched.has(face) && addressOf(face));

/** What was drawn just now may be written in another font than its own. */
export const areFontsMissing = (): boolean => document.fonts.status === "loading" || failedFaces().length > 0;

/**
 * Resolves once all fonts are there that anything was drawn in. Browsers ask for the file of a font only once, and write in
 * another one ever after: a file that didn't come is fetched here, until it does.
 */
export async function whenFontsAreThere(): Promise<void> {
  await document.fonts.ready;
  for (const face of failedFaces()) if (!fetches.has(face)) fetches.set(face, replace(face));
  await Promise.all(fetches.values());
}

async function replace(face: FontFace): Promise<void> {
  const { weight, style, unicodeRange } = face;
  const file = await waitForScript(() => loadOnDemand(() => fetchFile(addressOf(face)!)));
  document.fonts.add(new FontFace(bare(face.family), file, { weight, style, unicodeRange }));
  fetched.add(face);
  document.fonts.dispatchEvent(new Event(FONT_FETCHED));
}

async function fetchFile(address: string): Promise<ArrayBuffer> {
  const reply = await fetch(address);
  if (!reply.ok) throw new Error(`The font ${address} gave ${reply.status}`);
  return reply.arrayBuffer();
}

/** A face doesn't tell where its file lies. The style sheet that it comes from does. */
function addressOf(face: FontFace): string | undefined {
  const isOurs = (address: string | null) => !address || address.startsWith(location.origin);
  // Those of others can't be read.
  for (const sheet of [...document.styleSheets].filter(({ href }) => isOurs(href))) {
    for (const rule of sheet.cssRules) {
      if (!(rule instanceof CSSFontFaceRule)) continue;
      const read = (name: string) => rule.style.getPropertyValue(name);
      const isSame =
        bare(read("font-family")) === bare(face.family) && read("unicode-range") === face.unicodeRange;
      const [, path] = (isSame && /url\("?([^")]+)/.exec(read("src"))) || [];
      const address = path && new URL(path, sheet.href ?? location.href).href;
      if (address && isOurs(address)) return address;
    }
  }
  return undefined;
}

/** Some browsers write names in quotes. */
const bare = (family: string) => family.replaceAll('"', "");
