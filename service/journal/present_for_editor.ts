import type { ItemRecord } from "../../src/core/records/item";
import type { ItemRow, Viewer } from "../access/posts";
import { fileUrl } from "../files/stored_files";
import { nextTurn } from "../pauses";
import type { Service } from "../service";
import { withAddresses } from "./canvas_files";
import { presentItem } from "./presenters";
import { removeUnsoundObjects } from "./sound_canvas";

/** A post with all that was drawn on its pages. That may be megabytes for each, so others are answered in between. */
export async function presentForEditor(service: Service, item: ItemRow, viewer: Viewer): Promise<ItemRecord> {
  const record = presentItem(service, item, viewer, { isWhole: true, isForEditor: true });
  record.is_by_others = isByOthers(item, viewer);
  // All at once, as somebody may change the post in between.
  const saved = service.db.all<{ item_page_id: string; canvas: string | null }>(
    "SELECT item_page_id, canvas FROM item_page WHERE item_id = @item_id",
    { item_id: item.item_id },
  );
  for (const { item_page_id, canvas } of saved) {
    const page = record.pages?.objects.find((page) => page.item_page_id === item_page_id);
    if (!page || !canvas) continue;
    page.canvas_json = presentCanvas(service, canvas);
    await nextTurn();
  }
  return record;
}

/** Whose post it is that has come from a device of the class, only its students know. */
function isByOthers({ author_id }: ItemRow, { personId, relation }: Viewer): boolean {
  return author_id === null ? relation === "manager" : author_id !== personId;
}

function presentCanvas(service: Service, saved: string): object {
  const canvas = JSON.parse(saved) as Record<string, unknown>;
  // Some were stored before uploads were looked at, and nobody could edit those posts again.
  removeUnsoundObjects(canvas);
  return withAddresses(canvas, (id) => fileUrl(service, id));
}
