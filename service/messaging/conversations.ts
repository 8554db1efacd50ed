import type { Database } from "../database/database";

export interface ConversationRow {
  conversation_id: string;
  author_id: string;
  label: string | null;
  is_closed_to_group: number;
  replies_enabled: number;
  create_date: number;
}

/** The subscriptions that a person's page keeps open. Each has a topic for each person. */
export type PersonalTopic =
  | "newMessages"
  | "messageUpdates"
  | "conversationUpdates"
  | "removeConversation"
  | "blockStatus";

export function topicOf(field: PersonalTopic, personId: string): string {
  return `${field} ${personId}`;
}

/** Everybody in a conversation: named people, and those who have the wanted role in one of its classes. */
const MEMBERS = `
  SELECT conversation_id, person_id FROM conversation_person
  UNION SELECT conversation_id, class_member.person_id FROM conversation_class JOIN class_member USING (class_id)
    WHERE leave_date IS NULL AND roles LIKE '%"' || upper(role) || '"%'
  UNION SELECT conversation_id, parent_id FROM conversation_class JOIN class_member USING (class_id)
    JOIN family ON child_id = class_member.person_id AND approved = 1
    WHERE role = 'student' AND leave_date IS NULL AND roles LIKE '%"FAMILY"%'`;

export function conversationsOf(db: Database, personId: string): ConversationRow[] {
  return db.all<ConversationRow>(
    `SELECT * FROM conversation WHERE conversation_id IN
       (SELECT conversation_id FROM (${MEMBERS}) WHERE person_id = @personId)
     ORDER BY create_date DESC`,
    { personId },
  );
}

export function membersOf(db: Database, conversationId: string): string[] {
  return db
    .all<{ person_id: string }>(
      `SELECT person_id FROM (${MEMBERS}) WHERE conversation_id = @conversationId`,
      {
        conversationId,
      },
    )
    .map(({ person_id }) => person_id);
}

export function countUnread(db: Database, personId: string): number {
  return conversationsOf(db, personId).reduce(
    (sum, { conversation_id }) => sum + countUnreadIn(db, personId, conversation_id),
    0,
  );
}

export function countUnreadIn(db: Database, personId: string | undefined, conversationId: string): number {
  return db.count(
    `SELECT count(*) FROM message WHERE conversation_id = @conversationId AND author_id != @personId AND number > coalesce(
       (SELECT last_seen_number FROM conversation_read
        WHERE conversation_id = @conversationId AND person_id = @personId), 0)`,
    { personId, conversationId },
  );
}
