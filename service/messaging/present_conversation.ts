/*
 * Turns a conversation row into the object that GraphQL resolves. Fields that cost a query are
 * functions, which run only when a request selects them. Conversation and messages refer to each
 * other through one shared edge, and this circle is harmless because the lists are built on
 * demand. An audit narrows the messages to a period and may fix the class by which people are told
 * apart.
 */
import { IS_HIDDEN, membersOf, readersOf, type ConversationRow } from "../access/conversations";
import { dateTime } from "../graphql/dates";
import { pageOf, type Page } from "../graphql/pages";
import { findPerson } from "./people";
import { archivedClassOf, commonClassIds, permissionsIn, reachesStaff } from "./permissions";
import { classesIn, namedPeopleIn, otherReadersIn } from "./present_members";
import { PresentedMessage } from "./present_message";
import { presentPerson } from "./present_people";
import { scheduledIn } from "./present_scheduled";
import { conversationRow, type MessageRow } from "./rows";
import { countUnreadIn } from "./unread";
import type { Viewer } from "./viewer";

/**
 * Where somebody stopped reading. The message id is null if no message has that number.
 */
interface ReadRow {
  last_seen_number: number;
  seen_date: number;
  message_id: string | null;
}

/** What an auditor looks into. */
interface Audit {
  /**
   * Both ends are included, and are compared with the creation dates of messages.
   */
  from: number;
  to: number;
  /** Its people are told apart by what they are there, whatever else they have in common. */
  classId?: string;
}

/**
 * For a single message outside of a list. Callers that hold the row already should pass it and
 * spare the lookup. Otherwise the conversation must exist, as the result is used unchecked.
 */
export function presentMessageIn(
  viewer: Viewer,
  message: MessageRow,
  row: ConversationRow = conversationRow(viewer.db, message.conversation_id)!,
): object {
  return new PresentedMessage(viewer, message, row, edgeTo(presentConversation(viewer, row), row));
}

const edgeTo = (conversation: object, { conversation_id }: ConversationRow) => ({
  __typename: "ConversationRecipientEdge",
  conversationId: conversation_id,
  conversation,
  canView: true,
});

export function presentConversation(viewer: Viewer, row: ConversationRow, audit?: Audit): object {
  const { db, personId } = viewer;
  const { conversation_id: conversationId } = row;
  // Asked by both isArchived and esRoutingEntityName, hence the shared key, which holds the
  // conversation's id to keep conversations apart.
  const archivedClass = () =>
    viewer.once(`archived class of ${conversationId}`, () => archivedClassOf(db, conversationId));
  const conversation: object = {
    __typename: "Conversation",
    id: conversationId,
    label: row.label,
    authorId: row.author_id,
    // Gives undefined when the author can't be found.
    author() {
      const author = findPerson(viewer, row.author_id);
      return author && presentPerson(viewer, author);
    },
    ownerIds: () =>
      db.column(
        "SELECT person_id FROM conversation_person WHERE conversation_id = @conversationId AND is_owner ORDER BY rowid",
        { conversationId },
      ),
    isClosedToGroup: Boolean(row.is_closed_to_group),
    createDate: dateTime(row.create_date),
    lastUpdated: dateTime(row.last_updated),
    messageCount: row.message_count,
    // While the viewer can write, those whom it reaches.
    membersCount: () =>
      (permissionsIn(viewer, row).canReply ? membersOf : readersOf)(db, conversationId).length,
    // Either reason is enough. A conversation without classes has no archived class, so there only
    // the replies decide.
    isArchived: () => !row.replies_enabled || archivedClass() !== undefined,
    isHidden: () =>
      db.has(`SELECT 1 FROM conversation WHERE conversation_id = @conversationId AND ${IS_HIDDEN}`, {
        conversationId,
        personId,
      }),
    esRoutingEntityName: archivedClass,
    commonClassIds: () => (audit?.classId ? [audit.classId] : commonClassIds(viewer, conversationId)),
    settings: { repliesEnabled: Boolean(row.replies_enabled) },
    permissions: () => permissionsIn(viewer, row),
    reachesStaff: () => reachesStaff(viewer, row),
    readStatus() {
      // The message is joined by number alone, which relies on numbers being unique across
      // conversations.
      const mine = db.get<ReadRow>(
        `SELECT conversation_read.*, message_id FROM conversation_read LEFT JOIN message ON number = last_seen_number
         WHERE conversation_read.conversation_id = @conversationId AND person_id = @personId`,
        { conversationId, personId },
      );
      // Spares the count when the last number seen is the conversation's last, say 40 and 40.
      // Somebody who has never opened it has no row, so the comparison fails and their messages
      // are counted. Auditors and viewers without a person have nothing unread.
      const isRead = viewer.isAuditor || !personId || mine?.last_seen_number === row.last_number;
      return {
        unreadCount: isRead ? 0 : countUnreadIn(db, personId, conversationId),
        lastSeen: mine && dateTime(mine.seen_date),
        lastSeenMessageId: mine?.message_id,
      };
    },
    // Pages run from the newest message back. The cursor is a message's number and is itself
    // excluded: after cursor 40 the next page starts at 39 or the nearest lower number in this
    // conversation. Without a cursor the highest safe integer lets the newest in.
    messagesConnection({ page }: { page?: Page }) {
      const { rows, pageInfo } = pageOf(
        page,
        (cursor, limit) =>
          db.all<MessageRow>(
            `SELECT * FROM message WHERE conversation_id = @conversationId AND number < @before
               AND create_date BETWEEN @from AND @to
             ORDER BY number DESC LIMIT @limit`,
            {
              conversationId,
              limit,
              before: Number(cursor ?? Number.MAX_SAFE_INTEGER),
              from: audit?.from ?? 0,
              to: audit?.to ?? Number.MAX_SAFE_INTEGER,
            },
          ),
        ({ number }) => number,
      );
      // The edge is declared below, since it needs the finished conversation. That works because
      // this method can run only after presentConversation has returned.
      return {
        pageInfo,
        edges: rows.map((message) => ({ message: new PresentedMessage(viewer, message, row, edge) })),
      };
    },
    scheduledMessagesConnection: ({ page }: { page?: Page }) => scheduledIn(viewer, row, page),
    peopleConnection: ({ page }: { page?: Page }) => namedPeopleIn(viewer, row, conversation, page),
    classesConnection: ({ page }: { page?: Page }) => classesIn(viewer, row, conversation, page),
    readConnection: ({ page }: { page?: Page }) => otherReadersIn(viewer, row, page),
  };
  /** Back from each of its messages. */
  const edge = edgeTo(conversation, row);
  return conversation;
}
