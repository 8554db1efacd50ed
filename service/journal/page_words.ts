import { compareInReadingOrder } from "../../src/core/shared/reading_order";
import { inBackground } from "../background";
import { isRecord, numberOf, textOf } from "../http/json_values";
import { nextTurn } from "../pauses";
import type { Service } from "../service";
import { readCovers } from "./covers";
import type { PageRow } from "./items";

/** Letters. Feeds bring them along. */
const MOST = 5000;
const ZERO_WIDTH_SPACES = /\u200B/g;

/** What feeds need of all that lies on a page. */
export async function readObjects(
  service: Service,
  objects: unknown[],
): Promise<Pick<PageRow, "words" | "is_drawn_over">> {
  const seen = objects.filter((object) => isRecord(object) && object.kivoraImplicitBounds !== true);
  const hasPicture = seen.some((object) => isRecord(object) && object.type === "image");
  return {
    words: await wordsOn(service, objects.filter(isRecord)),
    is_drawn_over: Number(hasPicture && seen.length > 1),
  };
}

const TEXTS = ["textbox", "i-text", "text"];
/** So much of a text may lie beneath others; what a picture shows, others see as long as there is any of it. */
const [MOST_OF_TEXT, MOST_OF_PICTURE] = [0.25, 0.9];
const OBJECTS_IN_A_ROW = 100;

/** For who hears a page: what was typed on it, and how its pictures are described, as far as others see it. */
async function wordsOn(service: Service, objects: Record<string, unknown>[]): Promise<string> {
  const coveredShare = readCovers(service, objects);
  const words: { text: string; left: number; top: number; height: number }[] = [];
  for (const [index, object] of objects.entries()) {
    if (index % OBJECTS_IN_A_ROW === OBJECTS_IN_A_ROW - 1) await nextTurn();
    const text = (textOf(object.kivoraAltText) ?? textOf(object.text))?.replace(ZERO_WIDTH_SPACES, "").trim();
    if (!text || object.kivoraIsAccessible === false) continue;
    const most = TEXTS.includes(String(object.type)) ? MOST_OF_TEXT : MOST_OF_PICTURE;
    if ((await coveredShare(object, index)) >= most) continue;
    const [left = 0, top = 0, height = 0] = [object.left, object.top, object.height].map(
      (length) => numberOf(length) ?? undefined,
    );
    words.push({ text, left, top, height: height * (numberOf(object.scaleY) ?? 1) });
  }
  const inOrder = words.sort(compareInReadingOrder).map(({ text }) => text);
  return inOrder.join("\n").slice(0, MOST);
}

/** Pages from before that was kept. */
export function readOlderPages(service: Service): void {
  const { db } = service;
  const next = () =>
    db.get<Pick<PageRow, "item_id" | "item_page_id" | "canvas">>(
      "SELECT item_id, item_page_id, canvas FROM item_page WHERE is_drawn_over IS NULL LIMIT 1",
    );
  inBackground(service, "Reading older pages", async () => {
    for (let page = next(); page && !service.isStopping; page = next()) {
      const { canvas, ...place } = page;
      const { objects } = JSON.parse(canvas ?? "{}") as { objects?: unknown[] };
      const read = await readObjects(service, objects ?? []);
      // Somebody may have changed it meanwhile.
      db.run(
        `UPDATE item_page SET words = @words, is_drawn_over = @is_drawn_over
         WHERE item_id = @item_id AND item_page_id = @item_page_id AND is_drawn_over IS NULL`,
        { ...place, ...read },
      );
      await nextTurn();
    }
  });
}
