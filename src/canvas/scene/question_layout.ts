import type { FabricObject, Textbox } from "fabric";

/** Between the labels of a question, as a share of the height of a single line. */
const LINE_GAP = 0.2;
const MOST_ANSWERS_IN_A_COLUMN = 4;
/** Page units. */
const BELOW_ZONE = 10;

/** The text of the question stands above the zone for its answers. */
export function placeQuestion(zone: FabricObject, label: Textbox): void {
  const top = zone.top - zone.getScaledHeight() / 2 - gapAt(label) - label.getScaledHeight();
  label.set({ left: zone.left, top });
  label.setCoords();
}

/** The answers stand below it, many of them in two columns. */
export function placeAnswers(
  zone: FabricObject,
  answers: Textbox[],
  columnWidth = zone.getScaledWidth(),
  hasColumns = answers.length > MOST_ANSWERS_IN_A_COLUMN,
): void {
  let top = 0;
  let nextTop = zone.top + zone.getScaledHeight() / 2 + BELOW_ZONE;
  answers.forEach((label, index) => {
    // On phones they would lie on each other, and reach beyond the page.
    if (hasColumns) label.set({ width: Math.min(label.width, columnWidth / label.scaleX) });
    const isAlone = !hasColumns || (index === answers.length - 1 && index % 2 === 0);
    const side = isAlone ? 0 : index % 2 === 0 ? -1 : 1;
    if (side < 1) top = nextTop;
    label.set({ left: zone.left + (side * columnWidth) / 2, top });
    label.setCoords();
    nextTop = Math.max(nextTop, top + label.getScaledHeight() + gapAt(label));
  });
}

/** Long texts take fewer lines when they are as wide as the page. */
export function useWholeWidth(zone: FabricObject, label: Textbox, answers: Textbox[], width: number): void {
  label.set({ width: width / label.scaleX });
  placeQuestion(zone, label);
  placeAnswers(zone, answers, width / 2, true);
}

function gapAt(label: Textbox): number {
  return LINE_GAP * (label.getHeightOfLine(0) + 2 * label.minVerticalTextPadding) * label.scaleY;
}
