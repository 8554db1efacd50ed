import { watchPlace } from "../../console/router/watch_place";
import { entryId, type PostEntry } from "../records/posts";

let newPostId: string | null = null;
/** Whether the journal that shows it so is still open: it may be renewed meanwhile. */
let isOnShow: (() => boolean) | undefined;

/** Who comes back from making a post finds it on top of the journal, once also above what is pinned there. */
export function showFirst(itemId: string): void {
  newPostId = itemId;
  isOnShow = undefined;
}

/** Of the first page of a journal. */
export function withNewPostFirst(entries: readonly PostEntry[]): readonly PostEntry[] {
  isOnShow ??= watchPlace();
  if (!isOnShow()) return entries;
  const isNew = (entry: PostEntry) => entryId(entry) === newPostId;
  return [...entries.filter(isNew), ...entries.filter((entry) => !isNew(entry))];
}
