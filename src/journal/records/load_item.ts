import { FEED_TYPES } from "../../console/constants/states";
import { accountStore } from "../../core/account/account_store";
import { get, type RequestOptions } from "../../core/api/request";
import type { ItemRecord } from "../../core/records/item";
import { wholePostQuestion } from "../feeds/questions";
import { holdApart, posts, type Post } from "./posts";
import { conversationParams, type ConversationInfo } from "./translation";

/** Where somebody meets a post: it decides what they may see of it. */
export interface PostPlace {
  /** A `FEED_TYPES` value, or "skills". */
  feedType?: string;
  /** The post was sent in a message. */
  conversationInfo?: ConversationInfo;
}

/** The whole post, with all pages and comments. Rejects with an `ApiError`. */
export async function loadItem(
  itemId: string,
  place: PostPlace = {},
  params: object = {},
  options?: RequestOptions,
): Promise<Post> {
  const record = await requestItem(itemId, place, params, options);
  return isOnBlog(place) || place.conversationInfo ? holdApart(record) : posts.take(record);
}

/** Brings a post on show up to date. */
export async function reloadItem(post: Post, place: PostPlace = {}, params: object = {}): Promise<void> {
  const { item_id, share_token, class_id } = post;
  const own = { share_token, ...(isOnBlog(place) && { class_id }) };
  posts.update(post, await requestItem(item_id, place, { ...own, ...params }));
}

const isOnBlog = ({ feedType }: PostPlace) => feedType === FEED_TYPES.blog;

/** What the service says of it now, for whoever has yet to decide whether it shows. */
export async function requestItem(
  item_id: string,
  place: PostPlace = {},
  params: object = {},
  options?: RequestOptions,
): Promise<ItemRecord> {
  const path = isOnBlog(place) ? "/api/class/blog/public/get_item" : "/api/item_v2";
  const { item } = await get<{ item: ItemRecord }>(
    path,
    {
      ...(!isOnBlog(place) && { user_id: accountStore.personId }),
      ...conversationParams(place.conversationInfo),
      ...params,
      item_id,
    },
    options,
  );
  return item;
}

/** With the saved canvas of each page. The record stays as it comes: the editor wants plain values. */
export function loadItemForEditing(
  itemId: string,
  userId?: string | null,
  conversation?: ConversationInfo,
  options?: RequestOptions,
): Promise<{ item: ItemRecord }> {
  const [path, params] = wholePostQuestion(itemId, userId);
  return get(path, { ...params, ...conversationParams(conversation) }, options);
}
