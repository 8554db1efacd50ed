/*
 * Tells whether a person is among those who like a post, and sends a like or its removal.
 */
import { orTell } from "../../console/alerts/or_tell";
import type { ItemRecord } from "../../core/records/item";
import { sendChange } from "./change_post";
import type { Post } from "./posts";

export function isLikedBy({ liked_by }: Post, personId: string | null | undefined): boolean {
  return Boolean(liked_by?.objects.some(({ person_id }) => person_id === personId));
}

export async function setLiked(post: Post, user_id: string, isLiked: boolean): Promise<void> {
  const path = isLiked ? "/api/item/add_like" : "/api/item/remove_like";
  const params = { item_id: post.item_id, user_id };
  const reply = await orTell(sendChange<{ item: Pick<ItemRecord, "liked_by"> }>(path, params));
  // The post changes only once a reply has come; without one the old list stays.
  if (reply) post.liked_by = reply.item.liked_by;
}
