import { observable, when } from "mobx";
import { isOnline } from "../network/lost_line";
import { OutdatedError } from "./api_error";

/** Milliseconds. A film that goes up holds up the words behind it no longer. */
const MOST_PATIENCE = 5000;

/** What has been pressed and has no answer yet, in that order. */
const pressed = observable.set<PlaceInOrder>([], { deep: false });

/** Whatever was pressed in this page has its answer. */
export const allAnswered = (): Promise<void> => when(() => pressed.size === 0);

/** Nothing overtakes what got lost: whoever adds a class, and then its students, finds both once the line is back. */
export class PlaceInOrder {
  @observable private accessor isLost = false;

  constructor() {
    pressed.add(this);
  }

  get isNext(): boolean {
    for (const place of pressed) {
      if (place === this) return true;
      if (place.isLost) return false;
    }
    return true;
  }

  async comes(signal?: AbortSignal): Promise<void> {
    await when(() => this.isNext, { signal }).catch(() => {
      throw new OutdatedError();
    });
  }

  /** Those behind it wait until it has arrived, but not for long while it goes out. */
  async hold<Answer>(going: Promise<Answer>): Promise<Answer> {
    const letOthersGo = setInterval(() => isOnline() && this.letOthersGo(), MOST_PATIENCE);
    try {
      return await going;
    } finally {
      clearInterval(letOthersGo);
    }
  }

  lose(): void {
    this.#set(true);
  }

  letOthersGo(): void {
    this.#set(false);
  }

  leave(): void {
    pressed.delete(this);
  }

  #set(isLost: boolean): void {
    this.isLost = isLost;
  }
}
