import { runInAction } from "mobx";
import type { ConversationRecord } from "../graphql/records";
import { loadConversation } from "./conversation_loading";
import { conversations } from "./conversations";

/** What somebody has changed about it. One that the page doesn't know yet is loaded: the person has just joined it. */
export function updateConversation({
  conversation: record,
}: {
  conversation: Partial<ConversationRecord> & { id: string };
}): void {
  const conversation = conversations.of(record.id);
  if (conversation.isKnown && !conversation.isRemoved) conversation.takeChange(record);
  else if (conversations.rows) void loadConversation(record.id);
}

/** The person no longer belongs to it, or it has gone. */
export function removeConversation({ conversation: { id } }: { conversation: { id: string } }): void {
  const conversation = conversations.of(id);
  if (!conversation.isKnown) return;
  runInAction(() => {
    conversation.isRemoved = true;
    conversations.lastRemovedConversation = conversation;
  });
}
