import { entryId, type PostEntry } from "../records/posts";
import { feedStateService } from "./feed_state_service";

let newPostId: string | null = null;

/** Who comes back from making a post finds it on top of the journal, once also above what is pinned there. */
export function showFirst(itemId: string): void {
  // Who has finished a draft in a journal that is kept comes back to its place there.
  if (!feedStateService.keeps(itemId)) newPostId = itemId;
}

/** Of the first page of a journal. */
export function withNewPostFirst(entries: readonly PostEntry[]): readonly PostEntry[] {
  const id = newPostId;
  newPostId = null;
  const isNew = (entry: PostEntry) => entryId(entry) === id;
  return id ? [...entries.filter(isNew), ...entries.filter((entry) => !isNew(entry))] : entries;
}
