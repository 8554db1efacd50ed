/*
 * Draws the poster as SVG text and has sharp turn it into a PNG. The layout is worked out from top
 * to bottom: the title is fitted first, its lines set the height of the header, and the tiles, the
 * logo and the total height follow from that. Words are drawn as outlines of a font that is read
 * when the module loads, and the same font measures them. A title with letters the font lacks is
 * written as ordinary SVG text instead, with an estimated width.
 */
import { readFileSync } from "node:fs";
import { createRequire } from "node:module";
import fontkit from "@pdf-lib/fontkit";
import sharp from "sharp";
import { ICONS_FOLDER } from "../../people/icons";
import type { Usage } from "./usage";

const WIDTH = 1080;
const MARGIN = 56;
const GAP = 24;
/**
 * Two columns with one gap between them: (1080 - 112 - 24) / 2 = 472.
 */
const TILE = { width: (WIDTH - 2 * MARGIN - GAP) / 2, height: 184 };
const COLORS = {
  primary: "#396fbf",
  paper: "#ffffff",
  ground: "#f2f5f8",
  words: "#333333",
  quiet: "#5e6676",
};
/**
 * Keep the sizes from large to small, since fitTitle takes the first that fits.
 */
const TITLE = { sizes: [72, 58, 46], lines: 2, lineHeight: 1.2 };
const LOGO = new URL("../../../public/images/icons/kivora_name.svg", import.meta.url);

/**
 * 12345 becomes "12,345" and 1234567 becomes "1.2M". The number and its noun stay apart because
 * they are drawn in different sizes.
 */
const countOf = (count: number, one: string, many: string): [string, string] => [
  count.toLocaleString("en-US", {
    notation: count < 1e6 ? "standard" : "compact",
    maximumFractionDigits: count < 1e6 ? 0 : 1,
  }),
  count === 1 ? one : many,
];

/** In the largest unit that says enough. */
function lengthOf(seconds: number): [string, string] {
  // A unit is used from two of it onwards, so that rounding doesn't blur short lengths: 90 seconds
  // stay 90 seconds, 120 become 2 minutes and 7200 become 2 hours.
  const [length, unit] =
    seconds < 120
      ? [seconds, "second"]
      : seconds < 7200
        ? [seconds / 60, "minute"]
        : [seconds / 3600, "hour"];
  const what = "of voices and videos";
  return countOf(Math.round(length), `${unit} ${what}`, `${unit}s ${what}`);
}

/**
 * The order here is the order on the poster, from left to right and then down. Keep the number
 * even, as the height is reckoned in full rows of two.
 */
const tilesOf = (usage: Usage): [icon: string, count: [string, string]][] => [
  ["pencil", countOf(usage.total_items, "post", "posts")],
  ["rocket", countOf(usage.total_students, "student", "students")],
  ["apple", countOf(usage.num_teachers, "teacher", "teachers")],
  ["book", countOf(usage.num_classes, "class", "classes")],
  ["balloon", countOf(usage.num_parents, "family member", "family members")],
  ["sun", countOf(usage.num_parent_visits, "visit by families", "visits by families")],
  ["bird", countOf(usage.num_comments, "comment", "comments")],
  ["drum", lengthOf(usage.total_audio_sec + usage.total_video_sec)],
];

/** A poster to print or to post elsewhere. */
export function drawInfographic(title: string, usage: Usage): Promise<Uint8Array> {
  const heading = fitTitle(title);
  // One line of size 72 gives 132 + 72 * 1.2 = 218.4. The coloured band ends 24 above this.
  const headerHeight = 132 + heading.lines.length * heading.size * TITLE.lineHeight;
  const tiles = tilesOf(usage).map(([icon, [count, what]], index) => {
    // Index 3 lands in the second column and second row, with x = 56 + 472 + 24 = 552.
    const x = MARGIN + (index % 2) * (TILE.width + GAP);
    const y = headerHeight + GAP + Math.floor(index / 2) * (TILE.height + GAP);
    return `<g transform="translate(${x} ${y})">
      <rect width="${TILE.width}" height="${TILE.height}" rx="24" fill="${COLORS.paper}"/>
      <g transform="translate(28 36)" clip-path="url(#round)">${placed(new URL(`${icon}.svg`, ICONS_FOLDER), 112, 112)}</g>
      ${words(count, { x: 168, y: 100, size: 64, color: COLORS.primary })}
      ${words(what, { x: 168, y: 142, size: 27, color: COLORS.quiet, most: TILE.width - 184 })}
    </g>`;
  });
  // Eight tiles make four rows, so they take 4 * (184 + 24) = 832 below the header and its gap.
  const end = headerHeight + GAP + (tiles.length / 2) * (TILE.height + GAP);
  const height = Math.round(end + 116);
  // Whether letters are foreign is judged by the whole title and not by the line, so that both
  // lines are drawn in the same lettering.
  const lines = heading.lines.map((line, index) =>
    words(line, {
      x: MARGIN,
      y: 64 + (index + 0.8) * heading.size * TITLE.lineHeight,
      size: heading.size,
      color: COLORS.paper,
      most: WIDTH - 2 * MARGIN,
      hasForeignLetters: !isKnown(title),
    }),
  );
  // Later elements cover earlier ones, so the ground and the band must stay before the words and
  // tiles. The clip path named here is the circle that the tiles use for their icons.
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${WIDTH}" height="${height}">
    <clipPath id="round"><circle cx="56" cy="56" r="56"/></clipPath>
    <rect width="100%" height="100%" fill="${COLORS.ground}"/>
    <rect width="100%" height="${headerHeight - 24}" fill="${COLORS.primary}"/>
    ${lines.join("")}${tiles.join("")}
    <g transform="translate(${(WIDTH - 210) / 2} ${end + 12})">${placed(LOGO, 210, 72)}</g>
  </svg>`;
  // A palette suits a drawing of few colours and keeps the file small.
  return sharp(Buffer.from(svg)).png({ palette: true }).toBuffer();
}

/** A drawing of ours in another size. */
function placed(file: URL, width: number, height: number): string {
  // Replaces the first match only, which has to be the size of the drawing itself. A file whose
  // width and height are not whole numbers side by side in this order keeps its own size.
  return readFileSync(file, "utf8").replace(
    / width="\d+" height="\d+"/,
    ` width="${width}" height="${height}"`,
  );
}

/** As large as it can be on two lines. The machine's letters may be wider than ours. */
function fitTitle(title: string): { size: number; lines: string[] } {
  // The available width of 968 is reckoned as 774.4 for a title with foreign letters, which leaves
  // room for a wider font.
  const room = (WIDTH - 2 * MARGIN) / (isKnown(title) ? 1 : 1.25);
  const fitted = TITLE.sizes.map((size) => ({ size, lines: wrap(title, room / size) }));
  // If no size fits on two lines, the smallest is used with as many lines as it takes, and the
  // header grows with them.
  return fitted.find(({ lines }) => lines.length <= TITLE.lines) ?? fitted.at(-1)!;
}

/**
 * Fills each line with as many words as fit, measured in sizes of the letters. A word that is too
 * long by itself is not broken but gets its own line, and words() then makes it smaller.
 */
function wrap(text: string, most: number): string[] {
  const lines = [""];
  for (const word of text.split(/\s+/)) {
    const line = `${lines.at(-1)} ${word}`.trim();
    // The first check keeps a long first word from leaving an empty line above it.
    if (lines.at(-1) && widthOf(line) > most) lines.push(word);
    else lines[lines.length - 1] = line;
  }
  return lines;
}

const letters = fontkit.create(
  readFileSync(
    createRequire(import.meta.url).resolve("@fontsource/nunito/files/nunito-latin-800-normal.woff"),
  ),
);
const known = new Set(letters.characterSet);
/**
 * Goes by code points, so a letter made of two UTF-16 units is looked up as one.
 */
const isKnown = (text: string) => Array.from(text).every((letter) => known.has(letter.codePointAt(0)!));

/** In sizes of the letters. Those that we lack may be as wide as they are high. */
function widthOf(text: string): number {
  const all = Array.from(text);
  const ours = all.filter(isKnown);
  // Of 10 letters with 2 unknown, the 8 known ones are measured by the font and 2 is added for the
  // others.
  return letters.layout(ours.join("")).advanceWidth / letters.unitsPerEm + all.length - ours.length;
}

/**
 * The position is where the baseline of the text starts, not its upper corner.
 */
interface Lettering {
  x: number;
  y: number;
  size: number;
  color: string;
  /** Longer words become smaller. */
  most?: number;
  /** They belong to a text that has others. */
  hasForeignLetters?: boolean;
}

/** As outlines, since the machine may lack our font. Other scripts are drawn with what it has. */
function words(text: string, { x, y, size, color, most = Infinity, hasForeignLetters }: Lettering): string {
  // A text 12 letter sizes wide with room for 288 is drawn at 24 even if 27 was asked for. Without
  // a limit the size stays as given.
  const fitted = Math.min(size, most / widthOf(text));
  if (hasForeignLetters) {
    // The ampersand has to go first, or the one in "&lt;" would be escaped again.
    const escaped = text.replaceAll("&", "&amp;").replaceAll("<", "&lt;");
    return `<text x="${x}" y="${y}" fill="${color}" font-family="sans-serif" font-weight="700" font-size="${fitted}">${escaped}</text>`;
  }
  const scale = fitted / letters.unitsPerEm;
  const { glyphs, positions } = letters.layout(text);
  // Counted in units of the font, because the scale is applied to the whole group at the end.
  let place = 0;
  const outlines = glyphs.map(({ path }, index) => {
    const outline = `<path transform="translate(${place} 0)" d="${path.toSVG()}"/>`;
    place += positions[index]!.xAdvance;
    return outline;
  });
  // The vertical scale is negative because outlines in a font point upwards, while y grows
  // downwards in SVG.
  return `<g fill="${color}" transform="translate(${x} ${y}) scale(${scale} ${-scale})">${outlines.join("")}</g>`;
}
