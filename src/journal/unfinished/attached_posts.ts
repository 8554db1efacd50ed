/*
 * Finds or removes the unfinished posts that one person has made for one target, matched by their
 * classId.
 */
import { finishVoices } from "./finish_voices";
import { postStore } from "./post_store";
import { restoreFiles } from "./restore_files";
import type { UnfinishedPost } from "./unfinished_post";

const findAll = async (personId: string, madeFor: string): Promise<UnfinishedPost[]> =>
  (await postStore.find(personId)).filter(({ classId }) => classId === madeFor);

/** The last post that somebody was making for this. */
export async function findAttachedPost(
  personId: string,
  madeFor: string,
): Promise<UnfinishedPost | undefined> {
  // Only the first match counts, so the order in which find gives the posts decides which one is
  // the latest.
  const [latest] = await findAll(personId, madeFor);
  const post = latest && (await postStore.get(latest));
  return post && finishVoices(restoreFiles(post));
}

/**
 * Removes all matches, so that no older one turns up in the next search.
 */
export async function forgetAttachedPosts(personId: string, madeFor: string): Promise<void> {
  await Promise.all((await findAll(personId, madeFor)).map((post) => postStore.remove(post)));
}
