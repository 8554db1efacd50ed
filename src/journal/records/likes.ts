import { runInAction } from "mobx";
import type { ItemRecord } from "../../core/records/item";
import { changePost, orTell } from "./change_post";
import type { HeldItem } from "./held_item";

export function isLikedBy({ liked_by }: HeldItem, personId: string | null | undefined): boolean {
  return Boolean(liked_by?.objects.some(({ person_id }) => person_id === personId));
}

export async function setLiked(item: HeldItem, user_id: string, isLiked: boolean): Promise<void> {
  const url = isLiked ? "/api/item/add_like" : "/api/item/remove_like";
  const change = changePost<{ item: Pick<ItemRecord, "liked_by"> }>(url, { item_id: item.item_id, user_id });
  const reply = await orTell(change);
  if (reply) runInAction(() => (item.liked_by = reply.item.liked_by));
}
