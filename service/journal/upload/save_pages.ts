import type { Database } from "../../database/database";
import { overtaken } from "../../http/errors";
import type { Service } from "../../service";
import { takeFiles } from "../item_files";
import type { PageRow } from "../items";
import type { Content } from "./content";
import type { Posting } from "./judge_upload";

/** Brings the pages of a post into the order that was sent, with what has changed in them. */
export function savePages(
  service: Service,
  itemId: string,
  { order, changed, deleted }: NonNullable<Content["pages"]>,
  { kind, poster }: Pick<Posting, "kind" | "poster">,
): void {
  const { db } = service;
  const stored = db.all<Pick<PageRow, "item_page_id" | "must_stay">>(
    "SELECT item_page_id, must_stay FROM item_page WHERE item_id = @itemId ORDER BY position",
    { itemId },
  );
  const isStored = (id: string) => stored.some(({ item_page_id }) => item_page_id === id);
  const isChanged = (id: string) => changed.some(({ item_page_id }) => item_page_id === id);
  const replacesAll = kind === "new" || kind === "again";
  const leaves = ({ item_page_id: id, must_stay }: (typeof stored)[number]) =>
    !isChanged(id) &&
    !order.includes(id) &&
    (deleted.includes(id) || replacesAll) &&
    (poster.relation === "manager" || !must_stay);
  for (const page of stored.filter(leaves)) {
    db.remove("item_page", { item_id: itemId, item_page_id: page.item_page_id });
    takeFiles(service, itemId, page.item_page_id, []);
  }
  // Pages that somebody else has added or removed meanwhile stay added or removed.
  const kept = stored.filter((page) => !leaves(page)).map(({ item_page_id }) => item_page_id);
  const ids = [...new Set([...order.filter((id) => isStored(id) || isChanged(id)), ...kept])];
  if (!ids.length) {
    // Two people have each deleted the page that the other one kept.
    throw overtaken("This post would have no page left.", "Please open it again, or delete it.");
  }
  for (const { files, ...page } of changed) {
    const position = Math.max(0, ids.indexOf(page.item_page_id));
    db.put("item_page", { ...page, item_id: itemId, position });
    takeFiles(service, itemId, page.item_page_id, files);
  }
  for (const [position, id] of ids.entries()) {
    // All that is drawn on a page is written again with its place.
    db.run(
      `UPDATE item_page SET position = @position
       WHERE item_id = @itemId AND item_page_id = @id AND position != @position`,
      { position, itemId, id },
    );
  }
  summarizePages(db, itemId);
}

/** What feeds need of the pages stands with the post itself. */
export function summarizePages(db: Database, itemId: string): void {
  db.run(
    `UPDATE item SET (num_pages, has_sounds, has_links, has_videos) = (
       SELECT count(*), ${["audio", "link", "video"].map((kind) => `max(instr(hotspots, '"action":"${kind}"') > 0)`).join(", ")}
       FROM item_page WHERE item_id = @itemId)
     WHERE item_id = @itemId`,
    { itemId },
  );
  db.run(
    `UPDATE item SET (image, image_width, image_height, text) = (
       SELECT image, image_width, image_height, caption FROM item_page WHERE item_id = @itemId AND position = 0)
     WHERE item_id = @itemId`,
    { itemId },
  );
}
