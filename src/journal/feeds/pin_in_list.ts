import { entryId, updateSummary, type HeldEntry, type HeldItem } from "../records/held_item";
import * as moderation from "../records/moderation";
import type { PagedList } from "./paged_list";
import { sortPinnedInList } from "./sort_pinned";

/** A post goes to the top of its feed. Others may have to make room for it there. */
export async function pinInList(list: PagedList<HeldEntry>, item: HeldItem): Promise<void> {
  const reply = await moderation.pinItem(item);
  if (!reply) return;
  for (const unpinned of reply.unpinned_items.objects) {
    const held = list.items.find((entry) => entryId(entry) === unpinned.item_id);
    if (held?.type === "item") updateSummary(held.item, unpinned);
  }
  list.reorder(sortPinnedInList);
  window.scrollTo({ top: 0 });
}

export async function unpinInList(list: PagedList<HeldEntry>, item: HeldItem): Promise<void> {
  if (await moderation.unpinItem(item)) list.reorder(sortPinnedInList);
}
