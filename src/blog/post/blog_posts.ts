import { runInAction } from "mobx";
import { get } from "../../core/api/request";
import type { CommentsReply, ItemRecord, JournalFeedPage } from "../../core/records/item";
import { RecordsOnShow } from "../../core/store/records_on_show";
import { holdApart, renewPost, WrittenComments, type Post } from "../../journal";
import { visitor } from "../visitor";

const written = new WrittenComments();
/** One for each id, whichever list or dialog shows it: a new comment shows in all of them. */
const posts = new RecordsOnShow<Post>();

function take(record: ItemRecord): Post {
  const { item_id } = record;
  const whole = written.addTo(item_id, record);
  const held = posts.find(item_id);
  if (!held) return posts.add(item_id, holdApart(whole));
  renewPost(held, whole);
  return held;
}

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
  const entries = items.objects.flatMap((entry) => (entry.type === "item" ? [take(entry.item)] : []));
  return { entries, nextKey: items.last_key };
}

/** With all its pages and comments. */
export async function loadPost(item_id: string): Promise<Post> {
  const params = { item_id, user_id: visitor.user?.person_id };
  const { item } = await get<{ item: ItemRecord }>("/api/class/blog/public/get_item", params);
  return take(item);
}
