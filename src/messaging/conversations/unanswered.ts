import { accountStore } from "../../core/account/account_store";
import { DraftStorageKey, getDraftValue, setDraftValue } from "../drafts/draft_storage";
import type { Message } from "../graphql/records";

interface Unanswered {
  conversationId: string;
  message: Message;
}

const KEY = DraftStorageKey.UNANSWERED_MESSAGES;
const ownId = () => accountStore.authUser?.person_id;

/** Messages whose request is under way. The device keeps them, as a page may end while its line hangs. */
export function findUnanswered(): Unanswered[] {
  return getDraftValue<Unanswered[]>(KEY, ownId()) ?? [];
}

export function keepUnanswered(conversationId: string, message: Message): void {
  setDraftValue(KEY, [...others(message), { conversationId, message }], ownId());
}

export function forgetUnanswered(message: Message): void {
  setDraftValue(KEY, others(message), ownId());
}

const others = ({ id }: Message) => findUnanswered().filter(({ message }) => message.id !== id);
