import { accountService } from "../../console/account/account_service";
import { FEED_TYPES } from "../../console/constants/states";
import { getReply } from "../../console/data/ask_service";
import type { ServerParams } from "../../console/requests/server_service";
import type { ItemRecord } from "../../core/records/item";
import { holdItem, updateSummary, type HeldItem } from "./held_item";
import { conversationParams, type ConversationInfo } from "./translation";

/** The whole post, with all pages and comments. Rejects with the `ErrorDict`. */
export async function loadItem(
  itemId: string,
  params: ServerParams = {},
  feedType: string = FEED_TYPES.approved,
): Promise<{ item: HeldItem }> {
  const isOnBlog = feedType === FEED_TYPES.blog;
  const reply = await getReply<{ item: ItemRecord }>(
    isOnBlog ? "/api/class/blog/public/get_item" : "/api/item_v2",
    {
      ...(!isOnBlog && { user_id: accountService.personId }),
      ...params,
      item_id: itemId,
    },
  );
  return { item: holdItem(reply.item) };
}

/** The reply to an approval doesn't say what one may do with the post now. Who goes on looking at it wants to know. */
export async function refreshApprovedItem(item: HeldItem): Promise<void> {
  const reply = await loadItem(item.item_id).catch(() => null);
  if (reply) updateSummary(item, reply.item);
}

/** With the saved canvas of each page. The record stays as it comes: the editor wants plain values. */
export function loadItemForEditing(
  itemId: string,
  userId?: string | null,
  conversation?: ConversationInfo,
): Promise<{ item: ItemRecord }> {
  return getReply("/api/item_v2", {
    item_id: itemId,
    send_data: "1",
    load_content: "1",
    user_id: userId,
    ...conversationParams(conversation),
  });
}
