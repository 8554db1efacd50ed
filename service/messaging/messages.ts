import { publish } from "../graphql/topics";
import { newId } from "../ids";
import type { Service } from "../service";
import { membersOf, topicOf } from "./conversations";
import { presentMessage, type MessageRow } from "./presenters";

interface NewMessage {
  conversationId: string;
  authorId: string;
  content: string;
  tempId?: string;
}

/** Stores a message and tells everybody in the conversation. One that was sent twice is stored once. */
export function addMessage(
  service: Service,
  { conversationId, authorId, content, tempId }: NewMessage,
): MessageRow {
  const { db, now } = service;
  const find = (messageId: string) =>
    db.get<MessageRow>("SELECT * FROM message WHERE message_id = @messageId", { messageId })!;
  const sent = db.get<{ message_id: string }>(
    `SELECT message_id FROM message
     WHERE conversation_id = @conversationId AND author_id = @authorId AND temp_id = @tempId`,
    { conversationId, authorId, tempId },
  );
  if (sent) return find(sent.message_id);
  const messageId = newId("msg");
  db.run(
    `INSERT INTO message (message_id, conversation_id, author_id, content, temp_id, create_date, last_updated)
     VALUES (@messageId, @conversationId, @authorId, @content, @tempId, @now, @now)`,
    { messageId, conversationId, authorId, content, tempId, now: now() },
  );
  const row = find(messageId);
  for (const personId of membersOf(db, conversationId)) {
    const session = { kind: "person", personId, sessionId: "", isLti: false, method: "" } as const;
    const message = presentMessage({ service, db, session }, row);
    publish(service, topicOf("newMessages", personId), { __typename: "NewMessage", message, tempId });
  }
  return row;
}
