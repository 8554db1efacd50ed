import { runInAction } from "mobx";
import { get } from "../../core/api/request";
import type { CommentsReply, ItemRecord, JournalFeedPage } from "../../core/records/item";
import { holdApart, renewPost, WrittenComments, type Post } from "../../journal";
import { visitor } from "../visitor";

const written = new WrittenComments();

/** After a new comment. */
export function takeComments(post: Post, reply: CommentsReply): void {
  const { comments, num_comments } = written.take(post.item_id, reply);
  runInAction(() => Object.assign(post, { comments, num_comments }));
}

/** What a list of posts is narrowed to: a student, a folder or a day. */
export interface PostFilter {
  student_id?: string;
  folder_id?: string;
  /** The day's midnight in UTC, wherever the reader is. */
  day_timestamp?: number;
}

export async function askForPosts(
  blog_subdomain: string,
  filter: PostFilter,
  start_key: string | null,
  signal: AbortSignal,
): Promise<{ entries: Post[]; nextKey?: string }> {
  const { items } = await get<JournalFeedPage>(
    "/api/class/blog/public/feed",
    { blog_subdomain, ...filter, start_key },
    { signal },
  );
  const entries = items.objects.flatMap((entry) =>
    entry.type === "item" ? [holdApart(written.addTo(entry.item.item_id, entry.item))] : [],
  );
  return { entries, nextKey: items.last_key };
}

/** With all its pages and comments. */
export async function loadPost(itemId: string): Promise<Post> {
  return holdApart(await askForPost(itemId));
}

/** Lists bring only the first page and the latest comments. */
export async function completePost(post: Post): Promise<void> {
  renewPost(post, await askForPost(post.item_id));
}

async function askForPost(item_id: string): Promise<ItemRecord> {
  const params = { item_id, user_id: visitor.user?.person_id };
  const { item } = await get<{ item: ItemRecord }>("/api/class/blog/public/get_item", params);
  return written.addTo(item_id, item);
}
