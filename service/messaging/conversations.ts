import type { Database } from "../database/database";
import type { GraphqlContext } from "../graphql/schema";
import { publish } from "../graphql/topics";
import { personRow } from "../school/presenters";
import { newId, type Service } from "../service";
import { presentPerson } from "./people";

interface ConversationRow {
  conversation_id: string;
  author_id: string;
  label: string | null;
  is_closed_to_group: number;
  replies_enabled: number;
  create_date: number;
}

interface MessageRow {
  number: number;
  message_id: string;
  conversation_id: string;
  author_id: string;
  content: string;
  temp_id: string | null;
  create_date: number;
  last_updated: number;
  is_removed: number;
}

interface ReadRow {
  person_id: string;
  last_seen_number: number;
  seen_date: number;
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

function membersOf(db: Database, conversationId: string): string[] {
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

function countUnreadIn(db: Database, personId: string | undefined, conversationId: string): number {
  return db.count(
    `SELECT count(*) FROM message WHERE conversation_id = @conversationId AND author_id != @personId AND number > coalesce(
       (SELECT last_seen_number FROM conversation_read
        WHERE conversation_id = @conversationId AND person_id = @personId), 0)`,
    { personId, conversationId },
  );
}

export function presentConversation(context: GraphqlContext, row: ConversationRow) {
  const { db, session } = context;
  const { conversation_id: conversationId } = row;
  const messages = () =>
    db.all<MessageRow>("SELECT * FROM message WHERE conversation_id = @conversationId ORDER BY number DESC", {
      conversationId,
    });
  const reads = () =>
    db.all<ReadRow>("SELECT * FROM conversation_read WHERE conversation_id = @conversationId", {
      conversationId,
    });
  const idOf = (number: number | undefined) =>
    db.get<{ id: string }>("SELECT message_id AS id FROM message WHERE number = @number", { number })?.id;
  return {
    id: conversationId,
    label: row.label,
    authorId: row.author_id,
    isClosedToGroup: Boolean(row.is_closed_to_group),
    createDate: dateTime(row.create_date),
    lastUpdated: () => dateTime(messages()[0]?.create_date ?? row.create_date),
    messageCount: () => messages().length,
    settings: { repliesEnabled: Boolean(row.replies_enabled) },
    readStatus: () => {
      const mine = reads().find(({ person_id }) => person_id === session.personId);
      return {
        unreadCount: countUnreadIn(db, session.personId, conversationId),
        lastSeen: mine && dateTime(mine.seen_date),
        lastSeenMessageId: idOf(mine?.last_seen_number),
      };
    },
    messagesConnection: () => ({
      edges: messages().map((message) => ({ message: presentMessage(context, message) })),
    }),
    peopleConnection: () => ({
      edges: db
        .all<{ person_id: string; is_owner: number }>(
          "SELECT * FROM conversation_person WHERE conversation_id = @conversationId",
          { conversationId },
        )
        .map(({ person_id, is_owner }) => ({
          personId: person_id,
          person: () => presentPerson(context, personRow(db, person_id)!),
          isOwner: Boolean(is_owner),
        })),
    }),
    classesConnection: () => ({
      edges: db
        .all<{ class_id: string; roles: string }>(
          "SELECT * FROM conversation_class WHERE conversation_id = @conversationId",
          { conversationId },
        )
        .map(({ class_id, roles }) => ({ classId: class_id, roles: JSON.parse(roles) as string[] })),
    }),
    readConnection: () => ({
      edges: reads().map(({ person_id, last_seen_number }) => ({
        personId: person_id,
        lastSeenMessageId: idOf(last_seen_number),
      })),
    }),
  };
}

function presentMessage(context: GraphqlContext, row: MessageRow) {
  const { db } = context;
  return {
    id: row.message_id,
    content: row.is_removed ? "" : row.content,
    authorId: row.author_id,
    createDate: dateTime(row.create_date),
    lastUpdated: dateTime(row.last_updated),
    isRemoved: Boolean(row.is_removed),
    conversationEdge: () => ({
      conversationId: row.conversation_id,
      conversation: presentConversation(
        context,
        db.get<ConversationRow>("SELECT * FROM conversation WHERE conversation_id = @id", {
          id: row.conversation_id,
        })!,
      ),
    }),
  };
}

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

/** ISO 8601 in UTC, without the zone's letter. */
function dateTime(seconds: number): string {
  return new Date(seconds * 1000).toISOString().slice(0, -1);
}
