import { runInAction } from "mobx";
import { tellError } from "../../console/alerts/or_tell";
import { accountStore } from "../../core/account/account_store";
import { BackendError } from "../../core/api/api_error";
import { allUnsentWords, findUnsentWords, keepUnsentWords } from "../../core/storage/unsent_words";
import { leadingOn } from "../../design/dialogs/alert_box";
import { openAlert } from "../../design/dialogs/ask";
import { copyText } from "../../design/dialogs/copy_text";
import { t } from "../../strings";
import type { Post } from "./posts";

type Field = "newCommentText" | "newPrivateNoteText";
const CHANGE = "change";

interface Said {
  author: { person_id?: string };
  text?: string;
}

/** On a device that a whole class shares it is the child who has picked their name for it. */
const writerOf = (post: Post) => accountStore.authUser?.person_id ?? post.newCommentBy;
const placeOf = (post: Post, field: Field) => `${field}:${post.item_id}`;

/** What people write under a post stays on the device until it is sent or emptied. */
export function writeUnder(post: Post, field: Field, text: string | undefined): void {
  runInAction(() => (post[field] = text));
  const personId = writerOf(post);
  if (personId) keepUnsentWords(text, personId, placeOf(post, field));
}

/**
 * Brings back what its writer has left, and says whether there was anything. `said` is what stands there already: the
 * page may have ended before it heard that the words had arrived.
 */
export function resumeUnder(
  post: Post,
  field: Field,
  said: readonly Said[] = post.comments.objects,
): boolean {
  const personId = writerOf(post);
  if (!personId || post[field]) return Boolean(post[field]);
  const text = findUnsentWords(personId, placeOf(post, field));
  const hasArrived = said.some(
    (words) => words.author.person_id === personId && words.text?.trim() === text?.trim(),
  );
  writeUnder(post, field, hasArrived ? undefined : text);
  return Boolean(post[field]);
}

/**
 * Resolves to nothing when they were refused and the person has been told. They stay in their field then, unless what
 * they belong to is gone, or their right to it: then they can be copied. `forget` ends their keeping.
 */
export async function sendWords<Reply>(
  request: Promise<Reply>,
  text: string | undefined,
  forget: () => void,
): Promise<Reply | undefined> {
  try {
    const reply = await request;
    forget();
    return reply;
  } catch (error) {
    if (text && error instanceof BackendError && [404, 409].includes(error.errorDict.error_code ?? 0)) {
      void giveBack(text, error.errorDict.error_title ?? error.errorDict.error_message, forget);
    } else void tellError(error);
    return undefined;
  }
}

/** What was written under a post. */
export function sendUnder<Reply>(
  request: Promise<Reply>,
  post: Post,
  field: Field,
): Promise<Reply | undefined> {
  return sendWords(request, post[field], () => writeUnder(post, field, undefined));
}

interface BegunWords {
  field: Field | typeof CHANGE;
  itemId: string;
  /** Of the comment or note that they change. */
  id?: string;
  text: string;
  forget(): void;
}

/** All that they have begun to write under posts. */
export function allBegunWords(personId: string): BegunWords[] {
  return allUnsentWords(personId).flatMap(({ place, text }) => {
    const [field = "", itemId = "", id] = place.split(":");
    const forget = () => keepUnsentWords(undefined, personId, place);
    return field === "newCommentText" || field === "newPrivateNoteText" || field === CHANGE
      ? { field, itemId, id, text, forget }
      : [];
  });
}

/** Once somebody has read them, they are theirs to copy, and kept no longer. */
export async function giveBack(text: string, title: string | undefined, forget: () => void): Promise<void> {
  const alert = openAlert(
    { title: leadingOn(title, text), message: text, isWide: true },
    {
      copy: { text: t("loginCode:copy"), tone: "NEUTRAL" },
      ok: { text: t("common:okButtonTitle"), tone: "NEUTRAL", testId: ":alert-confirm-button" },
    },
    null,
  );
  // With the press: once the alert has gone, Safari refuses the copy.
  const answer = await alert.result;
  if (answer === "copy" ? await copyText(text) : answer) forget();
  await alert.closed;
}

/** New words for a comment or note that stands there already. Without a text, or with the old one, there are none. */
export function begunChangesUnder({ item_id }: Pick<Post, "item_id">) {
  const { personId } = accountStore;
  return {
    find: (id: string): string | undefined => findUnsentWords(personId ?? "", `${CHANGE}:${item_id}:${id}`),

    keep(id: string, text: string | undefined, oldText = ""): void {
      const words = text === oldText ? undefined : text;
      if (personId) keepUnsentWords(words, personId, `${CHANGE}:${item_id}:${id}`);
    },
  };
}
