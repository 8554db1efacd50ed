import type { HeldEntry } from "../records/held_item";

/** Pinned posts stand on top; within both groups the newest comes first. */
export function sortPinnedInList(entries: readonly HeldEntry[]): readonly HeldEntry[] {
  const dateOf = (entry: HeldEntry) => (entry.type === "item" ? entry.item : entry.comment).create_date;
  const isPinned = (entry: HeldEntry) => Number(entry.type === "item" && Boolean(entry.item.is_pinned));
  return [...entries].sort((a, b) => isPinned(b) - isPinned(a) || dateOf(b) - dateOf(a));
}
