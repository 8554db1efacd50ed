/*
 * Builds an HTML document of printable sheets that carries its font, styles and mark within
 * itself. fontFaces turns the font package's stylesheet into one with embedded files, and
 * printSheets joins it with STYLE and wraps each sheet in a section with the mark on top. The
 * finished style is kept for the whole process after its first use.
 */
import { readFileSync } from "node:fs";
import { createRequire } from "node:module";
import { dirname, join } from "node:path";
import { html, raw } from "hono/html";

/**
 * What `html` returns may also be a promise of the markup, so a sheet can contain parts that are
 * still pending.
 */
type Html = ReturnType<typeof html>;

/**
 * Read while the module loads, so a missing file fails the import and not a later request.
 */
const MARK = readFileSync(new URL("../../public/kivora_mark.svg", import.meta.url), "utf8");

/**
 * On paper each sheet but the last ends its page, which avoids an empty page at the end. The
 * height taken from the window is dropped there, and `print-color-adjust` asks the browser to keep
 * the coloured backgrounds.
 */
const STYLE = `
  @page { margin: 14mm; }
  * { box-sizing: border-box; margin: 0; }
  body { font: 20px/1.5 "Nunito Variable", sans-serif; color: #333; background: #f2f5f8; print-color-adjust: exact;
    -webkit-print-color-adjust: exact; }
  .sheet { display: flex; flex-direction: column; align-items: center; gap: 24px; max-width: 800px;
    min-height: calc(100vh - 48px); margin: 24px auto; padding: 40px 32px; background: #fff; border-radius: 16px;
    text-align: center; }
  .brand { display: flex; align-items: center; gap: 10px; font-size: 26px; font-weight: 800; }
  .brand svg { width: 36px; height: 36px; }
  h1 { font-size: 34px; line-height: 1.25; font-weight: 800; overflow-wrap: anywhere; text-wrap: balance; }
  p { max-width: 34em; text-wrap: pretty; }
  .class { font-weight: 700; color: #5e6676; overflow-wrap: anywhere; }
  .class img { height: 2em; margin-inline-start: 4px; border-radius: 50%; vertical-align: middle; }
  .code { padding: 24px; border: 4px solid #396fbf; border-radius: 28px; }
  .code img { display: block; width: min(300px, 60vw); aspect-ratio: 1; }
  .code.large img { width: min(400px, 60vw); }
  .button { padding: 10px 32px; border-radius: 8px; background: #396fbf; color: #fff; font-weight: 700;
    text-decoration: none; }
  .address { font-size: 15px; color: #2d5999; overflow-wrap: anywhere; }
  ol { display: flex; gap: 24px; padding: 0; list-style: none; counter-reset: step; }
  li { flex: 1; counter-increment: step; overflow-wrap: anywhere; text-wrap: balance; }
  li::before { content: counter(step); display: grid; place-items: center; width: 44px; height: 44px;
    margin: 0 auto 8px; border-radius: 50%; background: #396fbf; color: #fff; font-weight: 800; }
  @media print {
    body { background: none; }
    .sheet { min-height: 0; margin: 0; padding: 0; break-after: page; break-inside: avoid; }
    .sheet:last-child { break-after: auto; }
  }`;

/** Within the page, so that it prints alike wherever it is opened. */
function fontFaces(): string {
  const css = createRequire(import.meta.url).resolve("@fontsource-variable/nunito/index.css");
  // The paths in the stylesheet are relative to it, hence `dirname(css)`. The pattern takes all
  // between the parentheses as the path, so a quoted one would not be found.
  return readFileSync(css, "utf8").replace(/url\(([^)]+)\)/g, (_, file: string) => {
    const bytes = readFileSync(join(dirname(css), file));
    return `url(data:font/woff2;base64,${bytes.toString("base64")})`;
  });
}

let style: string | undefined;

/** Sheets that a browser shows and prints, each on a page of its own. */
export function printSheets(title: string, sheets: Html[], language = "en") {
  // Reading and encoding the fonts is done once, for the first document.
  style ??= fontFaces() + STYLE;
  // `html` escapes plain texts such as the title. The style and the mark go through `raw`, as
  // escaped quotes would break them, so nothing from a request may be put into either.
  return html`<!doctype html>
    <html lang="${language}">
      <head>
        <meta charset="utf-8" />
        <meta name="viewport" content="width=device-width, initial-scale=1" />
        <title>${title}</title>
        <style>
          ${raw(style)}
        </style>
      </head>
      <body>
        <main>
          ${sheets.map(
            (sheet) =>
              html`<section class="sheet">
                <div class="brand">${raw(MARK)} Kivora</div>
                ${sheet}
              </section>`,
          )}
        </main>
      </body>
    </html>`;
}
