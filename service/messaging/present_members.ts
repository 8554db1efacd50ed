/*
 * Lists a conversation's people in three separate connections, each filtered by whether the viewer
 * sees everybody. Every query sorts by the same column that its cursor is taken from and continues
 * after that value, so rows added or removed between two requests don't shift the pages. Whoever
 * changes an ORDER BY must change the cursor and the comparison with it.
 */
import type { ConversationRow } from "../access/conversations";
import { NO_PAGES, pageOf, type Page } from "../graphql/pages";
import type { PersonRow } from "../people/rows";
import { mayRemove, seesEverybody } from "./permissions";
import { classIdsOf, endedPlacesOf, isStaffPlace } from "./places";
import { presentClass, presentPerson } from "./present_people";
import type { Viewer } from "./viewer";

/** Who is part of a conversation, page by page: named people, whole classes, and whoever of these has read it. */

interface NamedPerson extends PersonRow {
  /**
   * The rowid, which serves as both order and cursor.
   */
  place: number;
  is_owner: number;
  can_view: number;
  last_seen_message_id: string | null;
}

interface WholeClass {
  place: number;
  class_id: string;
  /**
   * A JSON array kept as text, such as ["TEACHER"], and parsed when the edge is built.
   */
  roles: string;
  archive_date: number | null;
}

interface Reader extends PersonRow {
  last_seen_message_id: string | null;
}

/**
 * Those who don't see everybody still get the owners and themselves. The read position is joined
 * with LEFT JOIN, so people who have never opened the conversation stay in the list.
 */
export function namedPeopleIn(
  viewer: Viewer,
  row: ConversationRow,
  conversation: object,
  page?: Page,
): object {
  const { db, personId } = viewer;
  const { conversation_id: conversationId } = row;
  const isWhole = seesEverybody(viewer, row);
  // The first page starts after 0. If it ends at place 12, the next one takes places above 12.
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
           AND (@isWhole OR is_owner OR named.person_id = @personId)
         ORDER BY named.rowid LIMIT @limit`,
        {
          conversationId,
          personId,
          limit,
          isWhole,
          after: Number(cursor ?? 0),
        },
      ),
    ({ place }) => place,
  );
  // How far somebody has read is told only to viewers who see everybody. Other readers don't get
  // it even in their own entry.
  return {
    pageInfo,
    edges: rows.map((person) => ({
      __typename: "ConversationPeopleEdge",
      conversationId,
      conversation,
      personId: person.person_id,
      person: () => presentPerson(viewer, person),
      isOwner: Boolean(person.is_owner),
      // Owners are done at once. Only for others are their places looked up, and one as
      // administrator or teacher is enough.
      canBeOwner: () => Boolean(person.is_owner) || viewer.placesOf(person.person_id).some(isStaffPlace),
      // A function, as the answer may take a query for each person on the page.
      canBeRemoved: () => mayRemove(viewer, row, person.person_id),
      canView: Boolean(person.can_view),
      lastSeenMessageId: isWhole ? person.last_seen_message_id : undefined,
    })),
  };
}

export function classesIn(viewer: Viewer, row: ConversationRow, conversation: object, page?: Page): object {
  const { db, personId = "" } = viewer;
  const { conversation_id: conversationId } = row;
  const isWhole = seesEverybody(viewer, row);
  // A reader of an announcement finds only the classes that they belong to themselves. Archived
  // ones are added from endedPlacesOf, or an old announcement would lose its class for them.
  // Viewers who see everybody pass the condition anyway, so their own classes aren't gathered.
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
          mine: isWhole
            ? "[]"
            : JSON.stringify(classIdsOf([...viewer.places, ...endedPlacesOf(db, personId)])),
        },
      ),
    ({ place }) => place,
  );
  // Archived classes stay in the list, but with canView false.
  return {
    pageInfo,
    edges: rows.map(({ class_id, roles, archive_date }) => ({
      __typename: "ConversationClassesEdge",
      conversationId,
      conversation,
      classId: class_id,
      class: () => presentClass(viewer, class_id, isWhole),
      roles: JSON.parse(roles) as string[],
      canView: archive_date === null,
    })),
  };
}

/**
 * Covers people who read through a class and aren't named. Leaving out the named ones keeps
 * anybody from appearing both here and in namedPeopleIn. The joins are strict, so somebody whose
 * last seen number matches no message is missing here, unlike there.
 */
export function otherReadersIn(viewer: Viewer, row: ConversationRow, page?: Page): object {
  const { db } = viewer;
  const { conversation_id: conversationId } = row;
  // Gives an empty page instead of a refusal, so a request that also asks for other fields still
  // succeeds.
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
}
