/*
 * Fetches one conversation or message by its id, undefined where there is none; neither lookup
 * asks who wants the row, so whether somebody may see it is the caller's to check.
 */
import type { ConversationRow } from "../access/conversations";
import type { Database } from "../database/database";
import type { Tables } from "../database/tables";

export type MessageRow = Tables["message"];

export function conversationRow(db: Database, conversationId: string): ConversationRow | undefined {
  return db.get<ConversationRow>("SELECT * FROM conversation WHERE conversation_id = @conversationId", {
    conversationId,
  });
}

export function findMessage(db: Database, messageId: string): MessageRow | undefined {
  return db.get<MessageRow>("SELECT * FROM message WHERE message_id = @messageId", { messageId });
}
