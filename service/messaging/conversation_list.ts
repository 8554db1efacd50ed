/*
 * Finds conversations of a viewer in two ways: by filters and words, or by exactly who is in them.
 * Both build one SQL query, page through it by `last_updated` from the newest down, and turn the
 * rows into edges. The filters are gathered as pieces of SQL beside the values that they name, so
 * what somebody types is bound as a value and never becomes part of the SQL.
 */
import { folded } from "../../src/core/shared/search_text";
import {
  conversationsWith,
  IS_ARCHIVED,
  IS_HIDDEN,
  IS_SHOWN,
  IS_WITHIN_REACH,
  sharesConversation,
  takesPart,
  type ConversationRow,
} from "../access/conversations";
import { type Database, type Values } from "../database/database";
import { secondsOf } from "../graphql/dates";
import { pageOf, type Page } from "../graphql/pages";
import { presentConversation } from "./present_conversation";
import { tidyRecipients, type Recipients } from "./start_conversation";
import type { Viewer } from "./viewer";

export interface ConversationsSearchInput extends Recipients {
  page?: Page | null;
  isClosedToGroup?: boolean | null;
  isHidden?: boolean | null;
  matchRecipients?: "ALL" | "ANY" | "EXACT" | null;
  exactMatchRecipients?: boolean | null;
  searchText?: string | null;
  updatedSince?: string | null;
}

/** The viewer's conversations, the newest first. */
export function conversationsOf(viewer: Viewer, input: ConversationsSearchInput) {
  const { db, personId, deviceClassId } = viewer;
  const { found, conditions, values } = searchFor(input);
  // Without a person there is nothing to look up, and the page is empty without a query.
  const isTheirs = personId && [takesPart(db, personId), IS_SHOWN, IS_WITHIN_REACH];
  // The cursor is the `last_updated` of a row, and the next page holds what is older. The first
  // page has no cursor and starts from the largest number, which lets every date pass. The tables
  // of names are put in front only if words are sought, with `contact` first because the others
  // read from it.
  const { rows, pageInfo } = pageOf(
    input.page,
    (cursor, limit) =>
      isTheirs
        ? db.all<ConversationRow>(
            `${found.length ? `WITH ${[contact(db, personId), ...found].join(", ")}` : ""} SELECT * FROM conversation
             WHERE ${[...isTheirs, "last_updated < @before", ...conditions].join(" AND ")}
             ORDER BY last_updated DESC LIMIT @limit`,
            {
              ...values,
              personId,
              deviceClassId,
              limit,
              before: cursor === undefined ? Number.MAX_VALUE : Number(cursor),
            },
          )
        : [],
    ({ last_updated }) => last_updated,
  );
  // Each edge can be viewed, since the query has already kept to conversations in which the viewer
  // takes part.
  return {
    pageInfo,
    edges: rows.map((row) => ({
      __typename: "ConversationRecipientEdge",
      conversationId: row.conversation_id,
      conversation: presentConversation(viewer, row),
      canView: true,
    })),
  };
}

interface Search {
  /** The people whose names hold the words. */
  found: string[];
  /**
   * All of them must hold: they are joined with AND.
   */
  conditions: string[];
  values: Values;
}

function searchFor(input: ConversationsSearchInput): Search {
  const { isClosedToGroup, isHidden, classRecipients, matchRecipients, searchText, updatedSince } = input;
  const search: Search = { found: [], conditions: [], values: {} };
  // The values end up in one object, so two conditions must not use the same name for different
  // values: the later one would replace the earlier.
  const add = (condition: string, values: Values) => {
    search.conditions.push(condition);
    Object.assign(search.values, values);
  };
  // Null or nothing means no filter, whereas false is one: it asks for the conversations that are
  // not closed.
  if (typeof isClosedToGroup === "boolean") add("is_closed_to_group = @isClosedToGroup", { isClosedToGroup });
  // Archived ones count as hidden here, so false leaves out both kinds.
  if (typeof isHidden === "boolean") add(`(${IS_HIDDEN} OR ${IS_ARCHIVED}) = @isHidden`, { isHidden });
  if (updatedSince) add("last_updated > @since", { since: secondsOf(updatedSince) });
  if (classRecipients?.length) {
    const classIds = [...new Set(classRecipients.map(({ classId }) => classId))];
    const found = `(SELECT count(*) FROM conversation_class AS whole JOIN json_each(@classIds) ON value = class_id
      WHERE whole.conversation_id = conversation.conversation_id)`;
    // For classes A and B, a conversation written to A and C counts 1: enough for ANY, but not the
    // 2 that are needed otherwise. Further classes in the conversation do no harm.
    add(matchRecipients === "ANY" ? `${found} > 0` : `${found} = @classes`, {
      classIds: JSON.stringify(classIds),
      classes: classIds.length,
    });
  }
  const words = folded(searchText ?? "")
    .split(/\s+/)
    .filter(Boolean);
  // Each word must be found, but not all in the same place: one may be in a person's name and
  // another in a class's. Empty text gives no words and so no condition. Words after the tenth are
  // ignored, which bounds the size of the query.
  for (const [index, word] of words.slice(0, 10).entries()) {
    // Serves as the name of both the table and the parameter. It is made from the index, so each
    // word has its own.
    const found = `found${index}`;
    search.found.push(`${found} AS MATERIALIZED (
      SELECT person_id FROM contact WHERE name LIKE @${found} ESCAPE '\\')`);
    // The signs that LIKE treats specially are escaped, so that they match themselves: `50%`
    // becomes `%50\%%` and finds names that contain "50%".
    add(isNamed(found), { [found]: `%${word.replace(/[\\%_]/g, "\\$&")}%` });
  }
  return search;
}

/**
 * Worked out once for all the words. The viewer is left out, as their own name would otherwise
 * match every conversation that they are named in.
 */
const contact = (db: Database, personId: string) => `contact AS MATERIALIZED (
  SELECT person_id, folded(display_name) AS name FROM person
  WHERE person_id != @personId AND ${sharesConversation(db, personId)})`;

/**
 * By its label, its people and its classes. Readers of an announcement find it only by its owners.
 * With the sign, each person of a conversation is looked up among those found, not each of these in every conversation.
 */
const isNamed = (found: string) => `(
  folded(label) LIKE @${found} ESCAPE '\\'
  OR EXISTS (SELECT 1 FROM conversation_person AS named
    WHERE named.conversation_id = conversation.conversation_id AND +named.person_id IN ${found}
      AND (NOT is_closed_to_group OR is_owner OR EXISTS (SELECT 1 FROM conversation_person AS own
        WHERE own.conversation_id = conversation.conversation_id AND own.person_id = @personId AND own.is_owner)))
  OR EXISTS (SELECT 1 FROM conversation_class AS whole JOIN class USING (class_id)
    WHERE whole.conversation_id = conversation.conversation_id AND folded(class_name) LIKE @${found} ESCAPE '\\'))`;

/** The conversations with exactly these people and classes, found by one of them. */
export function conversationsBetween(viewer: Viewer, input: ConversationsSearchInput) {
  const { db, personId, deviceClassId } = viewer;
  const { people, classes } = tidyRecipients(viewer, input);
  // The viewer counts among the wanted people only if the input names them.
  const withViewer = input.personRecipients?.includes(personId ?? "") ?? false;
  const wanted = [...people, ...(withViewer ? [personId!] : [])].sort();
  // Roles and classes are sorted so that the order in which they were given doesn't matter. The
  // form must stay that of `audienceKey`, with which it is compared as text.
  const key = classes.map(({ classId, roles }) => `${classId} ${roles.toSorted().join()}`).sort();
  // Two counts make the people exact. With A and B wanted, a conversation of A, B and C fails the
  // first with 3, and one of A and C fails the second with 1. For classes the SQL compares just
  // the number, and the filter then checks which they are and their roles. The limit is therefore
  // applied after the filter: in the SQL it could cut off matches behind rows that are dropped
  // later.
  const { rows, pageInfo } = pageOf(
    input.page,
    (cursor, limit) =>
      db
        .all<ConversationRow>(
          `SELECT conversation.* FROM conversation
           WHERE conversation_id IN (${conversationsWith()}) AND ${IS_SHOWN} AND ${IS_WITHIN_REACH}
             AND last_updated < @before AND is_closed_to_group = @isClosedToGroup
             AND @people = (SELECT count(*) FROM conversation_person AS named
               WHERE named.conversation_id = conversation.conversation_id)
             AND @people = (SELECT count(*) FROM conversation_person AS named JOIN json_each(@ids) ON value = person_id
               WHERE named.conversation_id = conversation.conversation_id)
             AND @classes = (SELECT count(*) FROM conversation_class AS whole
               WHERE whole.conversation_id = conversation.conversation_id)
           ORDER BY last_updated DESC`,
          {
            personId,
            deviceClassId,
            before: cursor === undefined ? Number.MAX_VALUE : Number(cursor),
            people: wanted.length,
            ids: JSON.stringify(wanted),
            classes: classes.length,
            isClosedToGroup: input.isClosedToGroup ?? false,
          },
        )
        .filter(({ conversation_id }) => audienceKey(viewer, conversation_id).join() === key.join())
        .slice(0, limit),
    ({ last_updated }) => last_updated,
  );
  return {
    pageInfo,
    edges: rows.map((row) => {
      const edge = { conversationId: row.conversation_id, conversation: presentConversation(viewer, row) };
      // An edge names one class or person to stand for the whole audience, the first of them. If
      // nobody but the viewer is wanted, it is the viewer.
      return classes.length
        ? { __typename: "ConversationClassesEdge", ...edge, classId: classes[0]!.classId }
        : { __typename: "ConversationPeopleEdge", ...edge, personId: people[0] ?? personId };
    }),
  };
}

/**
 * The classes of a stored conversation with their roles, as sorted text such as `c1
 * FAMILY,STUDENT`. The roles are kept as JSON and sorted here, since their stored order may
 * differ. It runs one query for each row that it is asked about, so the SQL narrows these down
 * first.
 */
function audienceKey({ db }: Viewer, conversationId: string): string[] {
  return db
    .all<{ class_id: string; roles: string }>(
      "SELECT class_id, roles FROM conversation_class WHERE conversation_id = @conversationId",
      { conversationId },
    )
    .map(({ class_id, roles }) => `${class_id} ${(JSON.parse(roles) as string[]).toSorted().join()}`)
    .sort();
}
