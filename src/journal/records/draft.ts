import { observable, runInAction } from "mobx";
import { tellError } from "../../console/alerts/or_tell";
import { BackendError } from "../../core/api/api_error";
import { findUnsentWords, keepUnsentWords } from "../../core/storage/unsent_words";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import { tell } from "../../design/dialogs/ask";
import { giveBack } from "./begun_words";
import { tellWhenFull } from "./text_limit";

/** On a device that a class shares it is the child who has picked their name. */
export interface Writer {
  person_id?: string;
  profile_photo_url?: string | null;
}

interface Said {
  author: { person_id?: string };
  text?: string;
}

interface Purpose {
  /** Visitors of a blog are nobody: what they write ends with the page. */
  writer?: Writer | null;
  /** Names on this device what the words are for. */
  place: string;
  /** Takes in what the service answers. False when somebody has turned back before anything was sent. */
  send: (text: string) => Promise<boolean>;
  /** The words that are to change. */
  original?: () => string;
  /** What stands there already: the page may have ended before it heard that the words had arrived. */
  said?: readonly Said[];
}

/**
 * Words that somebody is writing: a comment, a note, or new ones for what stands there. They belong to their writer, and stay
 * on the device until they have arrived or are thrown away. On their way they are locked, however long that takes; whoever
 * closes the form meanwhile finds them in their place, or in their field.
 */
export class Draft {
  readonly writer: Writer | null | undefined;
  readonly #purpose: Purpose;
  readonly #sending = new OneAtATime();
  @observable accessor #written: string | undefined;

  constructor(purpose: Purpose) {
    this.#purpose = purpose;
    this.writer = purpose.writer;
    const personId = this.writer?.person_id;
    const kept = personId && findUnsentWords(personId, purpose.place);
    const hasArrived = purpose.said?.some(
      ({ author, text }) => author.person_id === personId && text?.trim() === kept?.trim(),
    );
    if (kept) this.#set(hasArrived ? this.#original : kept);
  }

  get #original(): string {
    return this.#purpose.original?.() ?? "";
  }

  get text(): string {
    return this.#written ?? this.#original;
  }

  get isBegun(): boolean {
    return this.#written !== undefined;
  }

  get isBusy(): boolean {
    return this.#sending.isBusy;
  }

  get canSend(): boolean {
    return this.isBegun && !this.isBusy && Boolean(this.text.trim() || this.#original);
  }

  readonly write = (text: string): void => {
    if (this.isBusy) return;
    tellWhenFull(text, this.text);
    this.#set(text);
  };

  /** What is on its way can't be taken back like this: it arrives, or stands in its field again. */
  readonly drop = (): void => {
    if (!this.isBusy) this.#set(this.#original);
  };

  /** From somebody who was nobody, and has signed in. */
  takeOver(words: Draft): void {
    if (!words.isBegun || words.isBusy) return;
    this.write([this.#written, words.text].filter(Boolean).join("\n"));
    words.drop();
  }

  #set(text: string): void {
    runInAction(() => (this.#written = text === this.#original ? undefined : text));
    const { writer, place } = { ...this.#purpose };
    if (writer?.person_id) keepUnsentWords(this.#written, writer.person_id, place);
  }

  /** False when they haven't arrived, and the writer has been told why. */
  readonly send = async (): Promise<boolean> => {
    const { text } = this;
    if (!text.trim()) {
      void tell({ message: "A valid comment must contain at least 1 character." });
      return false;
    }
    const hasArrived = await this.#sending.run(async () => {
      try {
        const isSent = await this.#purpose.send(text);
        if (isSent) this.#set(this.#original);
        return isSent;
      } catch (error) {
        this.#explain(error, text);
        return false;
      }
    });
    return hasArrived ?? false;
  };

  /** Refused words stay in their field, unless what they belong to is gone, or the right to it: then they can be copied. */
  #explain(error: unknown, text: string): void {
    if (error instanceof BackendError && (error.isGone || error.isOvertaken)) {
      void giveBack(text, error.errorDict.error_title ?? error.errorDict.error_message, this.drop);
    } else void tellError(error);
  }
}

const drafts = new WeakMap<object, Map<string, Draft>>();

/** One for each writer and purpose, so that all screens that show the same post or comment show the same words for it. */
export function draftFor(subject: object, purpose: Purpose): Draft {
  const own = drafts.get(subject) ?? new Map<string, Draft>();
  drafts.set(subject, own);
  const name = `${purpose.writer?.person_id} ${purpose.place}`;
  const draft = own.get(name) ?? new Draft(purpose);
  own.set(name, draft);
  return draft;
}
