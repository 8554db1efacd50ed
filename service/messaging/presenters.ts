/*
 * Builds the GraphQL objects for people, conversations and messages out of database rows. The
 * three presenters lead into each other: a person has conversations, these have people and
 * messages, and a message leads back to its conversation. Functions in place of values keep that
 * circle from running on without end. Such a field does its work when it is called, and again on
 * the next call, as nothing is kept here.
 */
import type { GraphqlContext } from "../graphql/schema";
import { photoUrl } from "../school/icons";
import { personRow, type PersonRow } from "../school/presenters";
import { conversationsOf, countUnreadIn, type ConversationRow } from "./conversations";
import { mayLookUp, messageTypes } from "./people";

/**
 * The number puts messages in order and is what last_seen_number in ReadRow points to, while
 * message_id is what clients get. Times are in seconds, and is_removed is a number read as true or
 * false.
 */
export interface MessageRow {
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

export function presentPerson({ service, db, session }: GraphqlContext, row: PersonRow) {
  const { person_id } = row;
  const context = { service, db, session };
  // Whose parent or child somebody is, is told only to those who may look both of them up.
  const people = (sql: string) =>
    db
      .all<PersonRow>(sql, { person_id })
      .filter((person) => mayLookUp(context, person.person_id))
      .map((person) => presentPerson(context, person));
  return {
    id: person_id,
    displayName: row.display_name,
    profilePhotoUrl: photoUrl(service, row.photo),
    parents: () =>
      people(
        "SELECT person.* FROM family JOIN person ON person_id = parent_id WHERE child_id = @person_id AND approved = 1",
      ),
    children: () =>
      people(
        "SELECT person.* FROM family JOIN person ON person_id = child_id WHERE parent_id = @person_id AND approved = 1",
      ),
    canMessageUserForType: () => messageTypes(db, session.personId, person_id),
    // Other people's conversations are none of one's business.
    conversationsConnection: () => ({
      edges: (session.personId === person_id ? conversationsOf(db, person_id) : []).map((conversation) => ({
        __typename: "ConversationRecipientEdge",
        conversationId: conversation.conversation_id,
        conversation: presentConversation(context, conversation),
      })),
    }),
  };
}

export function presentConversation(context: GraphqlContext, row: ConversationRow) {
  const { db, session } = context;
  const { conversation_id: conversationId } = row;
  // Newest first, which lastUpdated relies on when it takes the first entry. Removed messages are
  // among them, so messageCount includes them as well.
  const messages = () =>
    db.all<MessageRow>("SELECT * FROM message WHERE conversation_id = @conversationId ORDER BY number DESC", {
      conversationId,
    });
  const reads = () =>
    db.all<ReadRow>("SELECT * FROM conversation_read WHERE conversation_id = @conversationId", {
      conversationId,
    });
  // Looks a message up by its number alone, without the conversation, so numbers must not repeat
  // from one conversation to another.
  const idOf = (number: number | undefined) =>
    db.get<{ id: string }>("SELECT message_id AS id FROM message WHERE number = @number", { number })?.id;
  return {
    id: conversationId,
    label: row.label,
    authorId: row.author_id,
    isClosedToGroup: Boolean(row.is_closed_to_group),
    createDate: dateTime(row.create_date),
    // A conversation without messages falls back to its own creation date.
    lastUpdated: () => dateTime(messages()[0]?.create_date ?? row.create_date),
    messageCount: () => messages().length,
    settings: { repliesEnabled: Boolean(row.replies_enabled) },
    readStatus: () => {
      // Somebody who has read nothing yet may have no row, and lastSeen is then undefined.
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
          // The row is read only when the person is asked for, so a list of ids alone costs no
          // query for each member.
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

/**
 * The text of a removed message is blanked here, so that it doesn't leave through this object,
 * while its author and dates stay.
 */
export function presentMessage(context: GraphqlContext, row: MessageRow) {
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

/** ISO 8601 in UTC, without the zone's letter. */
function dateTime(seconds: number): string {
  // Date counts in milliseconds, hence the factor. For 0 this gives 1970-01-01T00:00:00.000.
  // JavaScript takes such a string without its Z for local time, so whoever parses it has to add
  // the zone back.
  return new Date(seconds * 1000).toISOString().slice(0, -1);
}
