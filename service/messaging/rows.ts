import type { ConversationRow } from "../access/conversations";
import type { Database } from "../database/database";

export interface MessageRow {
  number: number;
  message_id: string;
  conversation_id: string;
  author_id: string;
  content: string;
  temp_id: string | null;
  item_id: string | null;
  linked_message_id: string | null;
  create_date: number;
  last_updated: number;
  is_removed: number;
  removed_by: string | null;
}

export function conversationRow(db: Database, conversationId: string): ConversationRow | undefined {
  return db.get<ConversationRow>("SELECT * FROM conversation WHERE conversation_id = @conversationId", {
    conversationId,
  });
}

export function findMessage(db: Database, messageId: string): MessageRow | undefined {
  return db.get<MessageRow>("SELECT * FROM message WHERE message_id = @messageId", { messageId });
}
