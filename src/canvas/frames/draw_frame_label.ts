import { directionOf } from "../../strings";

const MARGIN = 10;
const BASELINE = 37.5;
const FIRST_BASELINE = 25;

/** Writes under the middle of a frame, on one line if it fits. The context stands in the frame's centre. */
export function drawFrameLabel(
  context: CanvasRenderingContext2D,
  text: string,
  width: number,
  height: number,
): void {
  const size = Math.max(Math.min(height, width), 500) / 25;
  const room = width - 2 * MARGIN;
  context.font = `bold ${size}px Nunito`;
  context.textAlign = "center";
  context.direction = directionOf(text);
  if (context.measureText(text).width <= room) {
    context.fillText(text, 0, BASELINE);
    return;
  }
  wrapText(text, room, (part) => context.measureText(part).width).forEach((line, index) => {
    context.fillText(line, 0, FIRST_BASELINE + 1.25 * size * index);
  });
}

/** A word that is wider than the room gets a line of its own. */
export function wrapText(text: string, room: number, measure: (part: string) => number): string[] {
  const lines: string[] = [];
  let line = "";
  let lineWidth = 0;
  for (const word of text.split(" ")) {
    const wordWidth = measure(`${word} `);
    if (line && lineWidth + wordWidth > room) {
      lines.push(line.trimEnd());
      line = "";
      lineWidth = 0;
    }
    line += `${word} `;
    lineWidth += wordWidth;
  }
  return [...lines, line.trimEnd()];
}
