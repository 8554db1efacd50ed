/**
 * About, and rather too many. The width is that of a line, in heights of its letters: Chinese ones and small pictures are as
 * wide as they are high.
 */
export function countLines(text: string, width: number): number {
  const lines = text.split("\n").map((paragraph) => {
    const wide = paragraph.match(/[\u2e80-\uffff]/g)?.length ?? 0;
    return Math.max(1, Math.ceil((0.6 * paragraph.length + 0.4 * wide) / width));
  });
  return lines.reduce((sum, count) => sum + count, 0);
}
