/*
 * Records how people react to posts: likes, which can be taken back, and the first time a post was
 * seen. A like needs a permission and answers with the new list, while seen posts come in batches
 * and are answered with nothing.
 */
import type { RecordList } from "../../src/core/records/account";
import type { ItemPerson } from "../../src/core/records/item";
import { viewerOfItem } from "../access/posts";
import type { ApiRequest } from "../http/api";
import type { Actor } from "../rights";
import { permittedItem, itemRow } from "./items";
import { presentItem } from "./presenters";

/**
 * Called once with true or false, it gives the handler for liking or for taking the like back.
 */
export const like =
  (isLiked: boolean) =>
  (request: ApiRequest<Actor>): { item: { liked_by: RecordList<ItemPerson> } } => {
    const { service, db, session } = request;
    const { item, viewer } = permittedItem(request, "can_like");
    const { item_id } = item;
    const { personId: person_id } = session;
    if (isLiked) {
      // A like that already stands under the same key is ignored, and so keeps its first date.
      db.run("INSERT OR IGNORE INTO item_like VALUES (@item_id, @person_id, @now)", {
        item_id,
        person_id,
        now: service.now(),
      });
    } else {
      db.remove("item_like", { item_id, person_id });
    }
    // Read after the change, so the list includes it. The empty detail replaces the default
    // isWhole, which would load all pages for nothing.
    return { item: { liked_by: presentItem(service, item, viewer, {}).liked_by } };
  };

/** Which posts have passed before the person's eyes; others' ids change nothing. */
export function updateSeenState({ service, db, parameters, session }: ApiRequest<Actor>): void {
  // Each entry may itself hold several ids: "a,b" and "c" give a, b and c.
  const ids = parameters.list("item_ids").flatMap((text) => text.split(","));
  db.transaction(() => {
    for (const item_id of ids) {
      const item = itemRow(db, item_id);
      // Skipped rather than refused, so that one deleted post doesn't lose the rest of the batch.
      if (!item || !viewerOfItem(db, session, item)) continue;
      db.run("INSERT OR IGNORE INTO item_seen VALUES (@item_id, @personId, @now)", {
        item_id,
        personId: session.personId,
        now: service.now(),
      });
    }
  });
}
