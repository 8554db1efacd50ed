import { compareInReadingOrder } from "../../src/core/shared/reading_order";
import { inBackground } from "../background";
import { writeInSlices } from "../core/slices";
import { isRecord, numberOf, textOf } from "../http/json_values";
import type { Service } from "../service";
import type { PageRow } from "./items";

/** Letters. Feeds bring them along. */
const MOST = 5000;
const ZERO_WIDTH_SPACES = /\u200B/g;

/** For who hears a page: what was typed on it, and how its pictures are described. */
export function wordsOn(objects: unknown[]): string {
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
  return inOrder.join("\n").slice(0, MOST);
}

/** Pages from before their words were kept. */
export function readOlderPages(service: Service): void {
  const { db } = service;
  const next = () =>
    db.get<Pick<PageRow, "item_id" | "item_page_id" | "canvas">>(
      "SELECT item_id, item_page_id, canvas FROM item_page WHERE words IS NULL LIMIT 1",
    );
  function* pages() {
    for (let page = next(); page && !service.isStopping; page = next()) yield page;
  }
  inBackground(service, "Reading the words of older pages", () =>
    writeInSlices(db, pages(), ({ canvas, ...page }) => {
      const { objects } = JSON.parse(canvas ?? "{}") as { objects?: unknown[] };
      db.change("item_page", { ...page, words: wordsOn(objects ?? []) });
    }),
  );
}
