import { readFile, stat } from "node:fs/promises";
import { createRequire } from "node:module";
import fontkit from "@pdf-lib/fontkit";
import { ParseSpeeds, PDFDocument, rgb, type PDFFont, type PDFPage } from "pdf-lib";
import { countLines } from "./line_count";
import { withPicture } from "./pictures";

/** A4, in points. */
const PAGE = { width: 595, height: 842, margin: 48 };
const INNER = PAGE.width - 2 * PAGE.margin;
const FONTS = new URL("../../node_modules/@fontsource/nunito/files/", import.meta.url);
/** Nunito comes in a file for each set of letters. */
const ALPHABETS = ["latin", "latin-ext", "cyrillic", "cyrillic-ext", "vietnamese"];
const LINE_HEIGHT = 1.4;
const LOGO_SIZE = 20;
/** What it takes from the lines beside it, with its name and a gap. */
const LOGO_WIDTH = 90;
/** Sharp enough for print, and small enough for a journal of hundreds of pictures. */
const PICTURE_PIXELS = 1400;

/** Two lines for a name, and one for day and class. */
const MOST_HEADING = 60;

/** Bytes of other documents that go into one: all of them are in memory at once. */
const MOST_APPENDED = 100_000_000;

/** Bytes that a part of one may unpack to: a crafted document of a megabyte would take gigabytes of memory. */
const MOST_UNPACKED = 2 ** 25;
const { prototype: unpacking } = createRequire(import.meta.url)("pdf-lib/cjs/core/streams/DecodeStream")
  .default as { prototype: { ensureBuffer(size: number): Uint8Array } };
const { ensureBuffer } = unpacking;
unpacking.ensureBuffer = function (size) {
  if (size > MOST_UNPACKED) throw new Error("This document is too large to unpack");
  return ensureBuffer.call(this, size);
};

/** So many letters fit on a page in any script. The rest of a paragraph begins a new line. */
const DRAWN_AT_ONCE = /.{1,800}(?:\s|$)|.{800}/gsu;

type Color = [red: number, green: number, blue: number];
const INK: Color = [0.2, 0.2, 0.2];

export interface TextStyle {
  size: number;
  weight?: 400 | 700;
  color?: Color;
}

/** The shapes of `public/kivora_mark.svg`. */
const LOGO: [path: string, color: Color][] = [
  ["M5 7.5a4.5 4.5 0 0 1 9 0v33a4.5 4.5 0 0 1-9 0z", [0.22, 0.44, 0.75]],
  ["M18 23C18 11 27 3 43 3c0 12-9 20-25 20z", [0.97, 0.76, 0.33]],
  ["M18 25c16 0 25 8 25 20-16 0-25-8-25-20z", [0, 0.53, 0.31]],
];

interface Run {
  font: PDFFont;
  text: string;
}

const letters = new Map<string, Promise<Set<number>>>();

function lettersIn(file: string): Promise<Set<number>> {
  let found = letters.get(file);
  if (!found) {
    found = readFile(new URL(file, FONTS)).then((bytes) => new Set(fontkit.create(bytes).characterSet));
    letters.set(file, found);
  }
  return found;
}

/** About, and rather too much. */
export function heightOfText(text: string, { size }: TextStyle): number {
  return countLines(text, INNER / size) * size * LINE_HEIGHT;
}

/** The pages that a `PdfWriter` fills. They go on to the next one when one is full. */
export class PdfPages {
  #page!: PDFPage;
  /** The distance from the bottom, as PDFs measure. */
  #top = 0;
  /** Lines below it have the whole width. */
  #endOfLogo = Infinity;
  #appended = 0;
  readonly #fonts = new Map<string, Promise<PDFFont>>();

  private constructor(private readonly document: PDFDocument) {
    document.registerFontkit(fontkit);
    this.newPage();
  }

  static async start(title: string): Promise<PdfPages> {
    const document = await PDFDocument.create();
    document.setTitle(title);
    document.setCreator("Kivora");
    return new PdfPages(document);
  }

  newPage(): void {
    this.#page = this.document.addPage([PAGE.width, PAGE.height]);
    this.#top = PAGE.height - PAGE.margin;
    this.#endOfLogo = Infinity;
  }

  space(height: number): void {
    this.#top -= height;
  }

  keepTogether(height: number): void {
    this.#makeRoom(height);
  }

  async logo(): Promise<void> {
    const size = LOGO_SIZE;
    this.#endOfLogo = this.#top - size;
    const font = await this.#font("nunito-latin-700-normal.woff");
    const start = PAGE.width - PAGE.margin - font.widthOfTextAtSize("Kivora", 15);
    const scale = size / 48;
    for (const [path, color] of LOGO) {
      const place = { x: start - size - 5, y: this.#top };
      this.#page.drawSvgPath(path, { ...place, scale, color: rgb(...color), borderWidth: 0 });
    }
    this.#page.drawText("Kivora", { x: start, y: this.#top - 15, size: 15, font, color: rgb(...INK) });
  }

  line(): void {
    const color = rgb(0.7, 0.7, 0.7);
    const [start, end] = [PAGE.margin, PAGE.width - PAGE.margin].map((x) => ({ x, y: this.#top }));
    this.#page.drawLine({ start: start!, end: end!, color, thickness: 0.7, dashArray: [4, 4] });
  }

  async text(text: string, style: TextStyle): Promise<void> {
    // Marks that only steer machines can't be drawn, and would take their line along.
    for (const paragraph of text.replaceAll(/(?![\n\t])\p{Cc}/gu, "").split("\n")) {
      const words = await Promise.all(
        // Long addresses go on in the next line, at any letter.
        paragraph.split(/(?<=\s|\S{30})/u).map((word) => this.#runs(word, style.weight ?? 400)),
      );
      // Letters that the font lacks are drawn with the machine's own.
      if (words.includes(undefined)) {
        for (const [part] of paragraph.matchAll(DRAWN_AT_ONCE)) await this.#drawnText(part, style);
      } else this.#lines(words as Run[][], style);
    }
  }

  /** Made smaller for the words `below` it, so that their last line needs no page of its own. */
  async picture(path: string, limit?: number, below = 0): Promise<void> {
    const drawn = await withPicture(path, (picture) =>
      picture
        .autoOrient()
        .flatten({ background: "#ffffff" })
        .resize(PICTURE_PIXELS, PICTURE_PIXELS, { fit: "inside", withoutEnlargement: true })
        .jpeg({ quality: 82 })
        .toBuffer({ resolveWithObject: true }),
    ).catch(() => undefined);
    if (!drawn) return;
    const { data, info } = drawn;
    const most = { width: INNER, height: limit ?? PAGE.height - 2 * PAGE.margin - 120 };
    const whole = info.height * Math.min(most.width / info.width, most.height / info.height);
    this.#makeRoom(whole);
    const room = this.#top - PAGE.margin - below;
    // Many words go on on the next page anyway.
    const height = limit || room < 0.6 * whole ? whole : Math.min(whole, room);
    const width = (info.width * height) / info.height;
    this.#page.drawImage(await this.document.embedJpg(data), {
      x: PAGE.margin + (limit ? 0 : (INNER - width) / 2),
      y: this.#top - height,
      width,
      height,
    });
    this.#top -= height;
  }

  async append(path: string, skipped: number, picture?: string): Promise<void> {
    try {
      const { size } = await stat(path);
      if (this.#appended + size > MOST_APPENDED) throw new Error("There is no room for this document");
      const other = await PDFDocument.load(await readFile(path), { parseSpeed: ParseSpeeds.Fastest });
      const pages = await this.document.copyPages(other, other.getPageIndices().slice(skipped));
      for (const page of pages) this.document.addPage(page);
      // It stays where a page doesn't even say how large it is.
      if (pages[0]) await this.#moveHeadingTo(pages[0]).catch(() => {});
      this.#appended += size;
      // What comes next has a page of its own.
      this.#top = PAGE.margin;
    } catch {
      this.space(4);
      if (picture) await this.picture(picture);
      this.space(8);
      const what = skipped ? "The rest of this PDF" : "This PDF";
      await this.text(`${what} can't be printed here. Please open it in Kivora and print it there.`, {
        size: 12,
      });
    }
  }

  /** A name alone needs no sheet before a document: it stands above its first page, which gets smaller for it. */
  async #moveHeadingTo(page: PDFPage): Promise<void> {
    const { width, height, ...start } = page.getCropBox();
    const isPlain = !start.x && !start.y && !page.getRotation().angle && height === page.getHeight();
    if (!isPlain || this.#top < PAGE.height - PAGE.margin - MOST_HEADING) return;
    const place = { left: 0, right: PAGE.width, bottom: this.#top - 8, top: PAGE.height - PAGE.margin / 2 };
    const heading = await this.document.embedPage(this.#page, place);
    const scale = width / heading.width;
    const whole = height + heading.height * scale;
    page.setSize(width, whole);
    page.drawPage(heading, { y: height, xScale: scale, yScale: scale });
    page.scale(height / whole, height / whole);
    this.document.removePage(this.document.getPages().indexOf(this.#page));
  }

  finish(): Promise<Uint8Array> {
    return this.document.save();
  }

  #makeRoom(height: number): void {
    // Heights are fractions, which never add up.
    const rest = this.#top - height + 0.01;
    if (rest < PAGE.margin && this.#top < PAGE.height - PAGE.margin) this.newPage();
  }

  #widthAt(top: number): number {
    return top > this.#endOfLogo ? INNER - LOGO_WIDTH : INNER;
  }

  #lines(words: Run[][], { size, color = INK }: TextStyle): void {
    const widthOf = (runs: Run[]) =>
      runs.reduce((sum, { font, text }) => sum + font.widthOfTextAtSize(text, size), 0);
    const lines: Run[][] = [[]];
    let width = 0;
    for (const word of words) {
      const wordWidth = widthOf(word);
      const top = this.#top - (lines.length - 1) * size * LINE_HEIGHT;
      if (width && width + wordWidth > this.#widthAt(top)) {
        lines.push([]);
        width = 0;
      }
      lines.at(-1)!.push(...word);
      width += wordWidth;
    }
    for (const line of lines) {
      this.#makeRoom(size * LINE_HEIGHT);
      this.#top -= size * LINE_HEIGHT;
      let x = PAGE.margin;
      for (const { font, text } of line) {
        this.#page.drawText(text, { x, y: this.#top + size * 0.3, size, font, color: rgb(...color) });
        x += font.widthOfTextAtSize(text, size);
      }
    }
  }

  /** A word in pieces of one font each; nothing when no font has all its letters. */
  async #runs(word: string, weight: 400 | 700): Promise<Run[] | undefined> {
    const runs: Run[] = [];
    for (const letter of word) {
      const font = await this.#fontWith(letter, weight);
      if (!font) return undefined;
      const last = runs.at(-1);
      if (last?.font === font) last.text += letter;
      else runs.push({ font, text: letter });
    }
    return runs;
  }

  async #fontWith(letter: string, weight: 400 | 700): Promise<PDFFont | undefined> {
    for (const alphabet of ALPHABETS) {
      const file = `nunito-${alphabet}-${weight}-normal.woff`;
      if ((await lettersIn(file)).has(letter.codePointAt(0)!)) return this.#font(file);
    }
    return undefined;
  }

  #font(file: string): Promise<PDFFont> {
    let font = this.#fonts.get(file);
    if (!font) {
      font = readFile(new URL(file, FONTS)).then((bytes) => this.document.embedFont(bytes, { subset: true }));
      this.#fonts.set(file, font);
    }
    return font;
  }

  async #drawnText(text: string, { size, weight = 400, color = INK }: TextStyle): Promise<void> {
    const { default: sharp } = await import("sharp");
    const escaped = text.replaceAll("&", "&amp;").replaceAll("<", "&lt;").replaceAll(">", "&gt;");
    const shade = Buffer.from(color.map((part) => Math.round(255 * part))).toString("hex");
    const sharpness = 3;
    // A drawing ends where its letters do.
    const gap = size * (LINE_HEIGHT - 1);
    const drawing = await sharp({
      text: {
        text: `<span weight="${weight}" foreground="#${shade}">${escaped}</span>`,
        font: `sans ${size}`,
        rgba: true,
        width: this.#widthAt(this.#top) * sharpness,
        dpi: 72 * sharpness,
        spacing: Math.round(gap * sharpness),
      },
    })
      .png()
      .toBuffer({ resolveWithObject: true })
      .catch(() => undefined);
    // Marks that nobody sees can't be drawn, and leave an empty line.
    if (!drawing) {
      this.space(size * LINE_HEIGHT);
      return;
    }
    const { data, info } = drawing;
    const height = info.height / sharpness;
    this.#makeRoom(height + gap);
    this.#top -= height + gap;
    this.#page.drawImage(await this.document.embedPng(data), {
      x: PAGE.margin,
      y: this.#top + gap / 2,
      width: info.width / sharpness,
      height,
    });
  }
}
