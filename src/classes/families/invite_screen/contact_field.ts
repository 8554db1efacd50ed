import { action, computed, observable } from "mobx";
import { FAMILY_EMAIL, FAMILY_NUMBER } from "../../../core/records/family";
import { plainNumber } from "../../../core/utils/plain_number";
import { TypingPause } from "../../../core/utils/typing_pause";

type ContactStatus = "empty" | "valid" | "invalid" | "listed";

/** Judged as typed: blanks at the ends are part of it. */
export function isContact(text: string): boolean {
  return FAMILY_EMAIL.test(text) || FAMILY_NUMBER.test(text);
}

let count = 0;

/** An input for one more family member of a student: an e-mail address or a mobile number. */
export class ContactField {
  /** Stays with the input when others before it go. */
  readonly key = ++count;
  @observable accessor text = "";
  /** As it was when the keys last paused: nobody is told of mistakes while they type. */
  @observable accessor #pausedText = "";
  readonly #typing = new TypingPause(500);

  constructor(
    private readonly isListed: (contact: string) => boolean,
    /** Somebody asked for it, and wants to type. */
    readonly isWanted = false,
  ) {}

  @computed get status(): ContactStatus {
    return this.#judge(this.text);
  }

  @computed get shownStatus(): ContactStatus {
    return this.#judge(this.#pausedText);
  }

  @action type(text: string): void {
    this.text = plainNumber(text);
    this.#typing.after(() => this.settle());
  }

  /** Also when the field is left. */
  @action settle(): void {
    this.#typing.cancel();
    this.#pausedText = this.text;
  }

  #judge(text: string): ContactStatus {
    if (!text) return "empty";
    if (!isContact(text)) return "invalid";
    return this.isListed(text) ? "listed" : "valid";
  }
}
