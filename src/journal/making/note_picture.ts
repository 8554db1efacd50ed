/*
 * Turns the text of a note into a PNG of fixed size. The text is first broken into lines at the
 * largest font size that fits, and the line height found there also spaces the rules of the paper.
 * Measuring leaves its font set on the shared context, and the words are drawn with it. The paper
 * is filled before the words, or it would cover them.
 */
import type { Size } from "../../core/records/item";
import { directionOf } from "../../strings";

/** The children's font, where the device has it. */
export const KID_NOTE_FONT = '"Comic Sans MS", Helvetica, sans-serif';
const NOTE_FONT = "Nunito, Helvetica, sans-serif";

const PAPER: Size = { width: 868, height: 439 };
const MARGIN_LINE = 50;
const PADDING = { left: 62, right: 24 };
/** A longer text is written smaller, as long as one can read it. */
const FONT_SIZES = [28, 24, 20, 16, 13];

/** A note as people see it, on lined paper: the data URL of a PNG, with its size. */
export async function drawNote(text: string, isForKids: boolean): Promise<Size & { picture: string }> {
  const font = isForKids ? KID_NOTE_FONT : NOTE_FONT;
  // Measuring before the font is there would break lines by the widths of another one. If loading
  // fails, the next font in the list serves.
  await document.fonts.load(`${FONT_SIZES[0]}px ${font}`).catch(() => {});
  const canvas = document.createElement("canvas");
  Object.assign(canvas, PAPER);
  const context = canvas.getContext("2d")!;
  const written = write(context, text, font);
  drawPaper(context, written.lineHeight);
  context.fillStyle = "#333333";
  context.textBaseline = "middle";
  context.textAlign = "start";
  written.lines.forEach(({ text, direction }, index) => {
    context.direction = direction;
    // With textAlign "start", x is the right edge for "rtl" (868 - 24 = 844) and the left edge,
    // 62, for "ltr".
    const start = direction === "rtl" ? PAPER.width - PADDING.right : PADDING.left;
    context.fillText(text, start, (index + 0.5) * written.lineHeight);
  });
  return { ...PAPER, picture: canvas.toDataURL("image/png") };
}

interface Line {
  text: string;
  direction: "ltr" | "rtl";
}

/** The largest font in which the text fits. What doesn't fit in the smallest ends in "…". */
function write(context: CanvasRenderingContext2D, text: string, font: string) {
  let lines: Line[] = [];
  let lineHeight = 0;
  let capacity = 0;
  // Size 28 gives a line height of 39 and room for 11 lines; size 13 gives 18 and 24 lines.
  for (const size of FONT_SIZES) {
    context.font = `${size}px ${font}`;
    lineHeight = Math.round(size * 1.4);
    capacity = Math.floor(PAPER.height / lineHeight);
    lines = breakLines(context, text);
    if (lines.length <= capacity) return { lines, lineHeight };
  }
  // Reached only when there are more lines than the capacity, so this one exists.
  const last = lines[capacity - 1]!;
  lines = [...lines.slice(0, capacity - 1), { ...last, text: `${last.text.slice(0, -1)}…` }];
  return { lines, lineHeight };
}

function breakLines(context: CanvasRenderingContext2D, text: string): Line[] {
  const room = PAPER.width - PADDING.left - PADDING.right;
  const fits = (line: string) => context.measureText(line).width <= room;
  return text.split("\n").flatMap((paragraph) => {
    const lines = [""];
    // Splits behind each white space, which stays with its word. It is left out of the measuring,
    // so a space may hang over the edge without pushing its word down.
    for (const word of paragraph.split(/(?<=\s)/)) {
      const line = lines.at(-1)!;
      if (fits(line + word.trimEnd())) lines[lines.length - 1] = line + word;
      else lines.push(...breakWord(word, fits));
    }
    const direction = directionOf(paragraph);
    return lines.map((line) => ({ text: line, direction }));
  });
}

/** Children write long words. */
function breakWord(word: string, fits: (text: string) => boolean): string[] {
  const parts = [""];
  // Goes by code points, so a surrogate pair isn't cut in two.
  for (const letter of word) {
    if (fits(parts.at(-1)! + letter)) parts[parts.length - 1] += letter;
    else parts.push(letter);
  }
  return parts;
}

function drawPaper(context: CanvasRenderingContext2D, lineHeight: number): void {
  const { width, height } = PAPER;
  context.fillStyle = "#ffffff";
  context.fillRect(0, 0, width, height);
  context.fillStyle = "teal";
  for (let y = lineHeight; y < height; y += lineHeight) context.fillRect(0, y, width, 1);
  context.fillStyle = "rgb(255 0 0 / 60%)";
  context.fillRect(MARGIN_LINE, 0, 2, height);
}
