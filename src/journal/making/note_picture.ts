import type { Size } from "../../core/records/item";

/** The children's font, where the device has it. */
export const KID_NOTE_FONT = '"Comic Sans MS", Helvetica, sans-serif';
const NOTE_FONT = "Nunito, Helvetica, sans-serif";

const PAPER: Size = { width: 868, height: 439 };
const MARGIN_LINE = 50;
const PADDING = { start: 62, end: 24 };
/** A longer text is written smaller, as long as one can read it. */
const FONT_SIZES = [28, 24, 20, 16, 13];

/** A note as people see it, on lined paper: the data URL of a PNG, with its size. */
export async function drawNote(text: string, isForKids: boolean): Promise<Size & { picture: string }> {
  const font = isForKids ? KID_NOTE_FONT : NOTE_FONT;
  await document.fonts.load(`${FONT_SIZES[0]}px ${font}`).catch(() => {});
  const canvas = document.createElement("canvas");
  Object.assign(canvas, PAPER);
  const context = canvas.getContext("2d")!;
  const written = write(context, text, font);
  drawPaper(context, written.lineHeight);
  context.fillStyle = "#333333";
  context.textBaseline = "middle";
  const isRightToLeft = getComputedStyle(document.body).direction === "rtl";
  context.textAlign = isRightToLeft ? "right" : "left";
  const start = isRightToLeft ? PAPER.width - PADDING.start : PADDING.start;
  written.lines.forEach((line, index) => context.fillText(line, start, (index + 0.5) * written.lineHeight));
  return { ...PAPER, picture: canvas.toDataURL("image/png") };
}

/** The largest font in which the text fits. What doesn't fit in the smallest ends in "…". */
function write(context: CanvasRenderingContext2D, text: string, font: string) {
  let lines: string[] = [];
  let lineHeight = 0;
  let capacity = 0;
  for (const size of FONT_SIZES) {
    context.font = `${size}px ${font}`;
    lineHeight = Math.round(size * 1.4);
    capacity = Math.floor(PAPER.height / lineHeight);
    lines = breakLines(context, text);
    if (lines.length <= capacity) return { lines, lineHeight };
  }
  return { lines: [...lines.slice(0, capacity - 1), `${lines[capacity - 1]!.slice(0, -1)}…`], lineHeight };
}

function breakLines(context: CanvasRenderingContext2D, text: string): string[] {
  const room = PAPER.width - PADDING.start - PADDING.end;
  const fits = (line: string) => context.measureText(line).width <= room;
  return text.split("\n").flatMap((paragraph) => {
    const lines = [""];
    for (const word of paragraph.split(/(?<=\s)/)) {
      const line = lines.at(-1)!;
      if (fits(line + word.trimEnd())) lines[lines.length - 1] = line + word;
      else lines.push(...breakWord(word, fits));
    }
    return lines;
  });
}

/** Children write long words. */
function breakWord(word: string, fits: (text: string) => boolean): string[] {
  const parts = [""];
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
