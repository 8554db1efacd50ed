import { IS_HIDDEN, membersOf, type ConversationRow } from "../access/conversations";
import { dateTime } from "../graphql/dates";
import { NO_PAGES, pageOf, type Page } from "../graphql/pages";
import type { PersonRow } from "../school/presenters";
import { findPerson } from "./people";
import { archivedClassOf, commonClassIds, permissionsIn, seesEverybody } from "./permissions";
import { isStaffPlace } from "./places";
import { presentMessage } from "./present_message";
import { presentClass, presentPerson } from "./present_people";
import { scheduledIn } from "./present_scheduled";
import { conversationRow, type MessageRow } from "./rows";
import { countUnreadIn } from "./unread";
import type { Viewer } from "./viewer";

interface ReadRow {
  last_seen_number: number;
  seen_date: number;
  message_id: string | null;
}

interface NamedPerson extends PersonRow {
  place: number;
  is_owner: number;
  can_view: number;
  last_seen_message_id: string | null;
}

interface WholeClass {
  place: number;
  class_id: string;
  roles: string;
  archive_date: number | null;
}

interface Reader extends PersonRow {
  last_seen_message_id: string | null;
}

/** The span in which an auditor may read. */
interface Span {
  from: number;
  to: number;
}

export function presentMessageIn(
  viewer: Viewer,
  message: MessageRow,
  row: ConversationRow = conversationRow(viewer.db, message.conversation_id)!,
): object {
  return presentMessage(viewer, message, row, () => ({
    __typename: "ConversationRecipientEdge",
    conversationId: row.conversation_id,
    conversation: presentConversation(viewer, row),
    canView: true,
  }));
}

export function presentConversation(viewer: Viewer, row: ConversationRow, span?: Span): object {
  const { db, personId } = viewer;
  const { conversation_id: conversationId } = row;
  const edge = { conversationId, conversation: () => presentConversation(viewer, row, span) };
  const archivedClass = () =>
    viewer.once(`archived class of ${conversationId}`, () => archivedClassOf(db, conversationId));
  return {
    __typename: "Conversation",
    id: conversationId,
    label: row.label,
    authorId: row.author_id,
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
    membersCount: () => membersOf(db, conversationId).length,
    isArchived: () => !row.replies_enabled || archivedClass() !== undefined,
    isHidden: () =>
      db.has(`SELECT 1 FROM conversation WHERE conversation_id = @conversationId AND ${IS_HIDDEN}`, {
        conversationId,
        personId,
      }),
    esRoutingEntityName: archivedClass,
    commonClassIds: () => commonClassIds(viewer, conversationId),
    settings: { repliesEnabled: Boolean(row.replies_enabled) },
    permissions: () => permissionsIn(viewer, row),
    readStatus() {
      const mine = db.get<ReadRow>(
        `SELECT conversation_read.*, message_id FROM conversation_read LEFT JOIN message ON number = last_seen_number
         WHERE conversation_read.conversation_id = @conversationId AND person_id = @personId`,
        { conversationId, personId },
      );
      const isRead = viewer.isAuditor || !personId || mine?.last_seen_number === row.last_number;
      return {
        unreadCount: isRead ? 0 : countUnreadIn(db, personId, conversationId, mine?.last_seen_number ?? 0),
        lastSeen: mine && dateTime(mine.seen_date),
        lastSeenMessageId: mine?.message_id,
      };
    },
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
              from: span?.from ?? 0,
              to: span?.to ?? Number.MAX_SAFE_INTEGER,
            },
          ),
        ({ number }) => number,
      );
      return {
        pageInfo,
        edges: rows.map((message) => ({ message: presentMessageIn(viewer, message, row) })),
      };
    },
    scheduledMessagesConnection: ({ page }: { page?: Page }) => scheduledIn(viewer, row, page),
    peopleConnection({ page }: { page?: Page }) {
      const { rows, pageInfo } = pageOf(
        page,
        (cursor, limit) =>
          db.all<NamedPerson>(
            `SELECT person.*, named.rowid AS place, is_owner, can_view, message_id AS last_seen_message_id
             FROM conversation_person AS named JOIN person USING (person_id)
             LEFT JOIN conversation_read AS seen
               ON seen.conversation_id = named.conversation_id AND seen.person_id = named.person_id
             LEFT JOIN message ON number = last_seen_number
             WHERE named.conversation_id = @conversationId AND named.rowid > @after
               AND (@seesEverybody OR is_owner OR named.person_id = @personId)
             ORDER BY named.rowid LIMIT @limit`,
            {
              conversationId,
              personId,
              limit,
              after: Number(cursor ?? 0),
              seesEverybody: seesEverybody(viewer, row),
            },
          ),
        ({ place }) => place,
      );
      return {
        pageInfo,
        edges: rows.map((person) => ({
          __typename: "ConversationPeopleEdge",
          ...edge,
          personId: person.person_id,
          person: () => presentPerson(viewer, person),
          isOwner: Boolean(person.is_owner),
          canBeOwner: () => Boolean(person.is_owner) || viewer.placesOf(person.person_id).some(isStaffPlace),
          canView: Boolean(person.can_view),
          lastSeenMessageId: seesEverybody(viewer, row) ? person.last_seen_message_id : undefined,
        })),
      };
    },
    classesConnection({ page }: { page?: Page }) {
      const isWhole = seesEverybody(viewer, row);
      const { rows, pageInfo } = pageOf(
        page,
        (cursor, limit) =>
          db.all<WholeClass>(
            `SELECT conversation_class.rowid AS place, class_id, roles, archive_date
             FROM conversation_class JOIN class USING (class_id)
             WHERE conversation_id = @conversationId AND conversation_class.rowid > @after
               AND (@isWhole OR class_id IN (SELECT value FROM json_each(@mine)))
             ORDER BY place LIMIT @limit`,
            {
              conversationId,
              limit,
              isWhole,
              after: Number(cursor ?? 0),
              mine: isWhole ? "[]" : JSON.stringify(viewer.places.map(({ class_id }) => class_id)),
            },
          ),
        ({ place }) => place,
      );
      return {
        pageInfo,
        edges: rows.map(({ class_id, roles, archive_date }) => ({
          __typename: "ConversationClassesEdge",
          ...edge,
          classId: class_id,
          class: () => presentClass(viewer, class_id, isWhole),
          roles: JSON.parse(roles) as string[],
          canView: archive_date === null,
        })),
      };
    },
    readConnection({ page }: { page?: Page }) {
      if (!seesEverybody(viewer, row)) return { pageInfo: NO_PAGES, edges: [] };
      const { rows, pageInfo } = pageOf(
        page,
        (cursor, limit) =>
          db.all<Reader>(
            `SELECT person.*, message_id AS last_seen_message_id
             FROM conversation_read AS seen JOIN person USING (person_id) JOIN message ON number = last_seen_number
             WHERE seen.conversation_id = @conversationId AND seen.person_id > @after AND NOT EXISTS (
               SELECT 1 FROM conversation_person AS named
               WHERE named.conversation_id = @conversationId AND named.person_id = seen.person_id)
             ORDER BY seen.person_id LIMIT @limit`,
            { conversationId, limit, after: cursor ?? "" },
          ),
        ({ person_id }) => person_id,
      );
      return {
        pageInfo,
        edges: rows.map((reader) => ({
          __typename: "ConversationReadStatusEdge",
          conversationId,
          personId: reader.person_id,
          person: presentPerson(viewer, reader),
          lastSeenMessageId: reader.last_seen_message_id,
        })),
      };
    },
  };
}
