import { runInAction } from "mobx";
import { draftOf } from "../drafts/draft";
import type { ConversationRecord } from "../graphql/records";
import type { Conversation } from "./conversation";
import { loadConversation } from "./conversation_loading";
import { conversations } from "./conversations";

interface ConversationChange {
  conversation: Partial<ConversationRecord> & { id: string };
  /** Others have come or gone: with a whole class in many conversations at once. */
  isRenewal?: boolean | null;
}

/**
 * What has changed about it. One that the page doesn't know yet is loaded: the person has just joined it. A renewal says that
 * others have moved, and concerns only what is here.
 */
export function updateConversation({ conversation: record, isRenewal }: ConversationChange): void {
  const conversation = conversations.of(record.id);
  if (conversation.isKnown && !conversation.isRemoved) {
    conversation.takeChange(isRenewal ? sparingWriter(conversation, record) : record);
  } else if (conversations.rows && !isRenewal) void loadConversation(record.id);
}

/**
 * When the last reader leaves, whoever is writing keeps the field under their fingers. They learn it when they send their words,
 * which come back then, or when they open the conversation again.
 */
function sparingWriter(
  conversation: Conversation,
  record: ConversationChange["conversation"],
): ConversationChange["conversation"] {
  const { canReply, ...permissions } = record.permissions ?? {};
  const { isEmpty, editingMessageId } = draftOf(conversation.id);
  if (canReply || (isEmpty && !editingMessageId)) return record;
  conversation.loadedDuring = undefined;
  return { ...record, permissions };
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
