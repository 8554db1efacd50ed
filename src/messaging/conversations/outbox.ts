import { DraftStorageKey, getDraftValue, removeDraftValue, setDraftValue } from "../drafts/draft_storage";
import type { Message } from "../graphql/records";

interface Waiting {
  conversationId: string;
  message: Message;
}

const KEY = DraftStorageKey.UNANSWERED_MESSAGES;

/**
 * What somebody has sent and the service hasn't confirmed yet. The device keeps it under its author's id: their page or their
 * sign-in may end while the line hangs, and somebody else may come in between.
 */
export function findOutbox(authorId: string): Waiting[] {
  return getDraftValue<Waiting[]>(KEY, authorId) ?? [];
}

export function keepInOutbox(conversationId: string, message: Message): void {
  store(message, [...others(message), { conversationId, message }]);
}

/** It has arrived, or its author has given it up. */
export function takeFromOutbox(message: Message): void {
  store(message, others(message));
}

const others = ({ id, authorId }: Message) => findOutbox(authorId).filter(({ message }) => message.id !== id);

function store({ authorId }: Message, all: Waiting[]): void {
  if (all.length) setDraftValue(KEY, all, authorId);
  else removeDraftValue(KEY, authorId);
}
