import { observable, when } from "mobx";
import { errorWords, tellError } from "../../console/alerts/or_tell";
import { ApiError, OutdatedError } from "../../core/api/api_error";
import { hasArrived } from "../../core/api/request";
import { MAX_TEXT_LENGTH } from "../../core/records/creation_limits";
import { findUnsentWords, keepUnsentWords } from "../../core/storage/unsent_words";
import { keptWith } from "../../core/utils/kept_with";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import { tell } from "../../design/dialogs/ask";
import { giveBack } from "./begun_words";
import { tellWhenFull } from "./text_limit";

/** On a device that a class shares it is the child who has picked their name. */
export interface Writer {
  person_id?: string;
  profile_photo_url?: string | null;
}

interface Purpose {
  /** Visitors of a blog are nobody: what they write ends with the page. */
  writer?: Writer | null;
  /** Names on this device what the words are for. */
  place: string;
  /** Sends it under the key, and takes in what the service answers. False when somebody has turned back before. */
  send: (text: string, key: string) => Promise<boolean>;
  /** The words that are to change. */
  original?: () => string;
}

/**
 * Words that somebody is writing: a comment, a note, or new ones for what stands there. They belong to their writer, and stay
 * on the device until they have arrived or are thrown away. On their way they are locked, however long that takes; whoever
 * closes the form meanwhile finds them in their place, or in their field.
 */
export class Draft {
  readonly writer: Writer | null | undefined;
  readonly maxLength = MAX_TEXT_LENGTH;
  readonly #purpose: Purpose;
  readonly #sending = new OneAtATime();
  @observable accessor #written: string | undefined;
  /** Nobody knows yet what was sent under it: other words would count as sent, too. */
  #askedKey: string | undefined;

  constructor(purpose: Purpose) {
    this.#purpose = purpose;
    this.writer = purpose.writer;
    const kept = this.#find(purpose.place);
    if (!kept) return;
    const key = this.#find(this.#keyPlace);
    const sentAs = this.#find(this.#sentPlace);
    this.#set(kept);
    if (sentAs) void this.#sending.run(() => this.#findOut(sentAs));
    else if (key) void this.#forgetSent(key);
  }

  /** An earlier page has sent them, and ended before the answer. */
  async #findOut(key: string): Promise<void> {
    this.#settle(await hasArrived(key).catch(() => false));
  }

  /**
   * Chromium stores only once a minute what has changed. After a crash words stand here again that had been sent: with them the
   * key that they have had since they were begun.
   */
  async #forgetSent(key: string): Promise<void> {
    const { text } = this;
    this.#askedKey = key;
    // They may still be open in another tab.
    const isSent = await hasArrived(key, true).catch(() => false);
    this.#askedKey = undefined;
    // Like those that arrive now they take their form along.
    if (isSent && this.text === text) await this.#sending.run(async () => this.#settle(true));
  }

  get #keyPlace(): string {
    return `key:${this.#purpose.place}`;
  }

  get #sentPlace(): string {
    return `sent:${this.#purpose.place}`;
  }

  #find(place: string): string | undefined {
    const personId = this.writer?.person_id;
    return personId && findUnsentWords(personId, place);
  }

  #keep(text: string | undefined, place: string): void {
    const personId = this.writer?.person_id;
    if (personId) keepUnsentWords(text, personId, place);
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
    tellWhenFull(text, this.text, this.maxLength);
    this.#set(text);
  };

  /** What is on its way can't be taken back like this: it arrives, or stands in its field again. */
  readonly drop = (): void => {
    if (!this.isBusy) this.#set(this.#original);
  };

  /** From somebody who was nobody, and has signed in. What is on its way ends first: it would take these along. */
  async takeOver(words: Draft): Promise<void> {
    await when(() => !this.isBusy && !words.isBusy);
    if (!words.isBegun) return;
    this.#set([this.#written, words.text].filter(Boolean).join("\n"));
    words.drop();
  }

  #set(text: string): void {
    this.#written = text === this.#original ? undefined : text;
    this.#keep(this.#written, this.#purpose.place);
    const needsKey = [undefined, this.#askedKey].includes(this.#find(this.#keyPlace));
    if (this.#written && needsKey) this.#keep(crypto.randomUUID(), this.#keyPlace);
  }

  /** False when they haven't arrived, and the writer has been told why. */
  readonly send = async (): Promise<boolean> => {
    const { text } = this;
    if (!text.trim()) {
      void tell({ message: "A valid comment must contain at least 1 character." });
      return false;
    }
    const isSent = await this.#sending.run(async () => {
      const key = this.#find(this.#keyPlace) ?? crypto.randomUUID();
      this.#keep(undefined, this.#keyPlace);
      this.#keep(key, this.#sentPlace);
      try {
        return this.#settle(await this.#purpose.send(text, key));
      } catch (error) {
        // Somebody else has come before the answer, for which the writer's next page asks.
        if (error instanceof OutdatedError) return false;
        this.#explain(error, text);
        return this.#settle(error instanceof ApiError && error.isDone);
      }
    });
    return isSent ?? false;
  };

  #settle(isDone: boolean): boolean {
    if (isDone) this.#set(this.#original);
    this.#keep(undefined, this.#sentPlace);
    return isDone;
  }

  /** Refused words stay in their field, unless what they belong to is gone, or the right to it: then they can be copied. */
  #explain(error: unknown, text: string): void {
    const isLost = error instanceof ApiError && (error.isOutOfReach || error.isOvertaken);
    // Whoever is led elsewhere for it is offered the words there, with whatever else they had begun.
    if (isLost && !error.movesPerson) {
      const { error_title, error_message } = errorWords(error);
      void giveBack(text, error_title ?? error_message, this.drop);
    } else void tellError(error);
  }
}

const drafts = keptWith<Draft>();

/** One for each writer and purpose, so that all screens that show the same post or comment show the same words for it. */
export function draftFor(subject: object, purpose: Purpose): Draft {
  return drafts(subject, `${purpose.writer?.person_id} ${purpose.place}`, () => new Draft(purpose));
}
