/*
 * Looks up the newest post kept for a person and a purpose, or clears them all.
 */
import type { AutosaveRecord } from "./autosave_record";
import { autosaveStore } from "./autosave_store";
import { restoreFiles } from "./restore_files";

/** The last post that somebody was making for this. */
export async function findKeptPost(personId: string, keptFor: string): Promise<AutosaveRecord | undefined> {
  const [latest] = await autosaveStore.getAll(personId, keptFor);
  return latest && restoreFiles(latest);
}

export async function forgetKeptPosts(personId: string, keptFor: string): Promise<void> {
  const records = await autosaveStore.getAll(personId, keptFor);
  // Each goes by its own personId, since getAll may add records listed under an empty one.
  await Promise.all(records.map((record) => autosaveStore.remove(record)));
}
