import { compareInReadingOrder } from "../../src/core/shared/reading_order";
import { isRecord, numberOf, textOf } from "../http/json_values";

/** Letters. Feeds bring them along. */
const MOST = 5000;
const ZERO_WIDTH_SPACES = /\u200B/g;

/** For who hears a page: what was typed on it, and how its pictures are described. */
export function wordsOn(objects: unknown[]): string | null {
  const words = objects
    .filter(isRecord)
    .filter(({ kivoraIsAccessible }) => kivoraIsAccessible !== false)
    .flatMap((object) => {
      const text = (textOf(object.kivoraAltText) ?? textOf(object.text))
        ?.replace(ZERO_WIDTH_SPACES, "")
        .trim();
      const [left = 0, top = 0, height = 0] = [object.left, object.top, object.height].map(
        (length) => numberOf(length) ?? undefined,
      );
      return text ? [{ text, left, top, height: height * (numberOf(object.scaleY) ?? 1) }] : [];
    });
  const inOrder = words.sort(compareInReadingOrder).map(({ text }) => text);
  return inOrder.join("\n").slice(0, MOST) || null;
}
