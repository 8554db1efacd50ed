/*
 * Remembers which messages of blocked people the signed-in person wants to read, and tells from
 * that whether a message is visible. The ids come from the device until the first toggle, which
 * stores a new set and keeps it in memory until the user's data is cleared.
 */
import { observableRef } from "mobx";
import { accountStore } from "../../../core/account/account_store";
import { clearWithUser } from "../../../core/store/user_data";
import { isUserBlocked } from "../../conversations/blocking";
import { DraftStorageKey, getDraftValue, setDraftValue } from "../../drafts/draft_storage";
import type { Message } from "../../graphql/records";

const KEY = DraftStorageKey.VISIBLE_BLOCKED_MESSAGES;

/** Messages of blocked people that somebody wants to read all the same. Kept on the device. */
class ShownBlockedMessages {
  @observableRef accessor #ids: ReadonlySet<string> | undefined;

  constructor() {
    clearWithUser(this);
  }

  has(messageId: string): boolean {
    return this.#read().has(messageId);
  }

  toggle(messageId: string): void {
    // A copy, because only the reference is observed: changing the old set in place would redraw
    // nothing.
    const ids = new Set(this.#read());
    // `delete` returns false for an id that wasn't there, which is then added.
    if (!ids.delete(messageId)) ids.add(messageId);
    setDraftValue(KEY, [...ids], this.#personId);
    this.#ids = ids;
  }

  clearUserData(): void {
    // Otherwise the next person would go on with these ids. What is stored stays.
    this.#ids = undefined;
  }

  get #personId(): string | undefined {
    return accountStore.authUser?.person_id;
  }

  #read(): ReadonlySet<string> {
    return this.#ids ?? new Set(getDraftValue<string[]>(KEY, this.#personId));
  }
}

export const shownBlockedMessages = new ShownBlockedMessages();

/** Whether its words and its post are shown. For an `observer`. */
export function isMessageVisible({ id, authorId }: Pick<Message, "id" | "authorId">): boolean {
  // A remembered id matters only while its author is blocked.
  return !isUserBlocked(authorId) || shownBlockedMessages.has(id);
}
