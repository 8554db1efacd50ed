import type { PostEntry } from "../records/posts";

/** Pinned posts stand on top; within both groups the newest comes first. */
export function sortPinnedInList(entries: readonly PostEntry[]): readonly PostEntry[] {
  const dateOf = (entry: PostEntry) => (entry.type === "item" ? entry.item : entry.comment).create_date;
  const isPinned = (entry: PostEntry) => Number(entry.type === "item" && Boolean(entry.item.is_pinned));
  return [...entries].sort((a, b) => isPinned(b) - isPinned(a) || dateOf(b) - dateOf(a));
}
