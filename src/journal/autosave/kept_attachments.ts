import { accountStore } from "../../core/account/account_store";
import type { AutosaveRecord } from "./autosave_record";
import { autosaveStore } from "./autosave_store";
import { restoreFiles } from "./restore_files";

const postsFor = (keptFor: string) => autosaveStore.getAll(accountStore.personId ?? "", keptFor);

/** The last post that somebody was making for this. */
export async function findKeptPost(keptFor: string): Promise<AutosaveRecord | undefined> {
  const [latest] = await postsFor(keptFor);
  return latest && restoreFiles(latest);
}

export async function forgetKeptPosts(keptFor: string): Promise<void> {
  await Promise.all((await postsFor(keptFor)).map((record) => autosaveStore.remove(record)));
}
