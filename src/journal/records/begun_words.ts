import { runInAction } from "mobx";
import { accountStore } from "../../core/account/account_store";
import { findUnsentWords, keepUnsentWords } from "../../core/storage/unsent_words";
import type { Post } from "./posts";

type Field = "newCommentText" | "newPrivateNoteText";

/** On a device that a whole class shares it is the child who has picked their name for it. */
const writerOf = (post: Post) => accountStore.authUser?.person_id ?? post.newCommentBy;
const placeOf = (post: Post, field: Field) => `${field}:${post.item_id}`;

/** What people write under a post stays on the device until it is sent or emptied. */
export function writeUnder(post: Post, field: Field, text: string | undefined): void {
  runInAction(() => (post[field] = text));
  const personId = writerOf(post);
  if (personId) keepUnsentWords(text, personId, placeOf(post, field));
}

/** Brings back what its writer has left, and says whether there was anything. */
export function resumeUnder(post: Post, field: Field): boolean {
  const personId = writerOf(post);
  if (personId) runInAction(() => (post[field] ||= findUnsentWords(personId, placeOf(post, field))));
  return Boolean(post[field]);
}

/** New words for something that stands there already. Without a text, or with the old one, there are none. */
export const begunChange = {
  find: (id: string): string | undefined => findUnsentWords(accountStore.personId ?? "", `change:${id}`),

  keep(id: string, text: string | undefined, oldText = ""): void {
    const { personId } = accountStore;
    if (personId) keepUnsentWords(text === oldText ? undefined : text, personId, `change:${id}`);
  },
};
