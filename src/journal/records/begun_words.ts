import { allUnsentWords, keepUnsentWords } from "../../core/storage/unsent_words";
import { leadingOn } from "../../design/dialogs/alert_box";
import { openAlert } from "../../design/dialogs/ask";
import { copyText } from "../../design/dialogs/copy_text";
import { t } from "../../strings";

/** What drafts are for, as this device calls it. */
export const PLACES = {
  comment: (itemId: string) => `newCommentText:${itemId}`,
  note: (itemId: string) => `newPrivateNoteText:${itemId}`,
  /** New words for a comment or a note. */
  change: (itemId: string, id: string) => `change:${itemId}:${id}`,
};

interface BegunWords {
  isNote: boolean;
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
    const isNote = field === "newPrivateNoteText" || Boolean(id?.startsWith("private_note"));
    return ["newCommentText", "newPrivateNoteText", "change"].includes(field)
      ? { isNote, itemId, id, text, forget }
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
