import { runInAction } from "mobx";
import { accountStore } from "../../core/account/account_store";
import { findUnsentWords, keepUnsentWords } from "../../core/storage/unsent_words";
import type { Post } from "./posts";

type Field = "newCommentText" | "newPrivateNoteText";

/** On a device that a whole class shares nobody is signed in, and what was begun ends with the page. */
const writer = () => accountStore.authUser?.person_id;
const placeOf = (post: Post, field: Field) => `${field}:${post.item_id}`;

/** What people write under a post stays on the device until it is sent or emptied. */
export function writeUnder(post: Post, field: Field, text: string | undefined): void {
  runInAction(() => (post[field] = text));
  const personId = writer();
  if (personId) keepUnsentWords(text, personId, placeOf(post, field));
}

/** Brings back what the page before this one has left. */
export function resumeUnder(post: Post, field: Field): void {
  const personId = writer();
  if (personId) runInAction(() => (post[field] ??= findUnsentWords(personId, placeOf(post, field))));
}
