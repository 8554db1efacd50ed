import { classDataManager } from "../../console/data/class_data_manager";
import { leftLists } from "../../console/data/left_lists";
import { reset } from "../../console/feed_cache/feed_response_cache";
import { BackendError } from "../../core/api/api_error";
import { insist } from "../../core/api/insist";
import { post } from "../../core/api/request";
import type { ItemRecord } from "../../core/records/item";
import { changedIds } from "../../core/utils/changes";
import { loadItem } from "./load_item";
import { posts, type Post } from "./posts";
import { isUndecided } from "./undecided";

/** What a change is about. */
interface Subject {
  item_id?: string;
  comment_id?: string;
}

/** Changes a post, which becomes what the service says of it then. Rejects with an `ApiError`. */
export async function changePost(held: Post, path: string, fields: object): Promise<ItemRecord> {
  const params = { item_id: held.item_id, ...fields };
  const { item } = await sendChange<{ item: ItemRecord }>(path, params);
  posts.update(held, item);
  return item;
}

/** Gives it other folders, students or another date: lists that somebody has left lack it now, or have it elsewhere. */
export async function movePost(held: Post, path: string, fields: object): Promise<ItemRecord> {
  const { create_date } = held;
  const before = placesOf(held);
  const item = await changePost(held, path, fields);
  const { added, removed } = changedIds(before, placesOf(item));
  // All other lists have it where it was, or still lack it: whoever reads them keeps their place.
  if (item.create_date === create_date) leftLists.forgetThoseOf([...added, ...removed]);
  else leftLists.forget();
  return item;
}

/** The folders and students in whose lists it stands. */
function placesOf({ tag_ids, people_tags }: Pick<ItemRecord, "tag_ids" | "people_tags">): string[] {
  return [...tag_ids, ...people_tags.objects.map(({ person_id }) => person_id)];
}

/** For changes with another reply: of comments on a post, or of several at once. `key` as for `post`. Rejects with an `ApiError`. */
export async function sendChange<Reply>(
  path: string,
  params: Subject & Record<string, unknown>,
  subject: Subject = params,
  key?: string,
): Promise<Reply> {
  try {
    return await post<Reply>(path, params, { key });
  } catch (error) {
    if (isOutdated(error)) void catchUp(subject);
    throw error;
  } finally {
    reset(["journal"]);
  }
}

/** Somebody else was faster, and what one sees is no longer so. */
export function isOutdated(error: unknown): error is BackendError {
  return error instanceof BackendError && !error.errorDict.is_warning && (error.isGone || error.isOvertaken);
}

/** What is on show becomes what it is by now, or goes: as soon as the line is back. */
async function catchUp(subject: Subject): Promise<void> {
  if (!subject.item_id) return;
  await insist(() => look(subject.item_id!, subject.comment_id));
  classDataManager.noteStudentsChange();
}

async function look(item_id: string, comment_id?: string): Promise<void> {
  try {
    const post = await loadItem(item_id, {}, {}, { movesNobody: true });
    if (!isUndecided(post)) posts.noteDecision(item_id, post.version);
    if (!comment_id) return;
    const comment = post.comments.objects.find((one) => one.comment_id === comment_id);
    if (!comment || comment.is_approved) posts.noteDecision(comment_id, comment?.version);
  } catch (error) {
    if (!(error instanceof BackendError && error.isGone)) throw error;
    posts.noteDecision(item_id);
  }
}
