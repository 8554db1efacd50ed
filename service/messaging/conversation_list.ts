import type { Values } from "../database/database";
import { folded } from "../database/database";
import { secondsOf } from "../graphql/dates";
import { pageOf, type Page } from "../graphql/pages";
import { conversationsWith, IS_ARCHIVED, IS_HIDDEN, IS_SHOWN } from "./members";
import { presentConversation } from "./present_conversation";
import type { ConversationRow } from "./rows";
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
  const { db, personId } = viewer;
  const { conditions, values } = conditionsFor(input);
  const { rows, pageInfo } = pageOf(
    input.page,
    (cursor, limit) =>
      personId
        ? db.all<ConversationRow>(
            `SELECT * FROM conversation WHERE conversation_id IN (${conversationsWith()}) AND ${IS_SHOWN}
               AND last_updated < @before ${conditions.map((condition) => `AND ${condition}`).join(" ")}
             ORDER BY last_updated DESC LIMIT @limit`,
            { ...values, personId, limit, before: cursor === undefined ? Number.MAX_VALUE : Number(cursor) },
          )
        : [],
    ({ last_updated }) => last_updated,
  );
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

function conditionsFor(input: ConversationsSearchInput): { conditions: string[]; values: Values } {
  const { isClosedToGroup, isHidden, classRecipients, searchText, updatedSince } = input;
  const conditions: string[] = [];
  const values: Values = {};
  const add = (condition: string, more: Values = {}) => {
    conditions.push(condition);
    Object.assign(values, more);
  };
  if (typeof isClosedToGroup === "boolean") add("is_closed_to_group = @isClosedToGroup", { isClosedToGroup });
  if (typeof isHidden === "boolean") add(`(${IS_HIDDEN} OR ${IS_ARCHIVED}) = @isHidden`, { isHidden });
  if (updatedSince) add("last_updated > @since", { since: secondsOf(updatedSince) });
  if (classRecipients?.length) {
    // A conversation belongs to a class also through people of it who were named one by one.
    add(
      `(EXISTS (SELECT 1 FROM conversation_class JOIN json_each(@classIds) ON value = class_id
          WHERE conversation_class.conversation_id = conversation.conversation_id))`,
      { classIds: JSON.stringify(classRecipients.map(({ classId }) => classId)) },
    );
  }
  for (const [index, word] of folded(searchText ?? "")
    .split(/\s+/)
    .filter(Boolean)
    .slice(0, 10)
    .entries()) {
    add(
      `(folded(label) LIKE @word${index} ESCAPE '\\'
        OR EXISTS (SELECT 1 FROM conversation_person AS named JOIN person USING (person_id)
          WHERE named.conversation_id = conversation.conversation_id AND named.person_id != @personId
            AND (NOT is_closed_to_group OR is_owner OR EXISTS (SELECT 1 FROM conversation_person AS mine
              WHERE mine.conversation_id = conversation.conversation_id AND mine.person_id = @personId AND mine.is_owner))
            AND folded(display_name) LIKE @word${index} ESCAPE '\\')
        OR EXISTS (SELECT 1 FROM conversation_class AS whole JOIN class USING (class_id)
          WHERE whole.conversation_id = conversation.conversation_id AND folded(class_name) LIKE @word${index} ESCAPE '\\'))`,
      { [`word${index}`]: `%${word.replace(/[\\%_]/g, "\\$&")}%` },
    );
  }
  return { conditions, values };
}

/** The conversations with exactly these people and classes, found by one of them. */
export function conversationsBetween(viewer: Viewer, input: ConversationsSearchInput) {
  const { db, personId } = viewer;
  const { people, classes } = tidyRecipients(viewer, input);
  const withViewer = input.personRecipients?.includes(personId ?? "") ?? false;
  const wanted = [...people, ...(withViewer ? [personId!] : [])].sort();
  const key = classes.map(({ classId, roles }) => `${classId} ${roles.toSorted().join()}`).sort();
  const { rows, pageInfo } = pageOf(
    input.page,
    (cursor, limit) =>
      db
        .all<ConversationRow>(
          `SELECT conversation.* FROM conversation
           WHERE conversation_id IN (${conversationsWith()}) AND ${IS_SHOWN} AND last_updated < @before
             AND is_closed_to_group = @isClosedToGroup
             AND @people = (SELECT count(*) FROM conversation_person AS named
               WHERE named.conversation_id = conversation.conversation_id)
             AND @people = (SELECT count(*) FROM conversation_person AS named JOIN json_each(@ids) ON value = person_id
               WHERE named.conversation_id = conversation.conversation_id)
             AND @classes = (SELECT count(*) FROM conversation_class AS whole
               WHERE whole.conversation_id = conversation.conversation_id)
           ORDER BY last_updated DESC`,
          {
            ...{ personId, before: cursor === undefined ? Number.MAX_VALUE : Number(cursor) },
            ...{ people: wanted.length, ids: JSON.stringify(wanted), classes: classes.length },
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
      return classes.length
        ? { __typename: "ConversationClassesEdge", ...edge, classId: classes[0]!.classId }
        : { __typename: "ConversationPeopleEdge", ...edge, personId: people[0] ?? personId };
    }),
  };
}

function audienceKey({ db }: Viewer, conversationId: string): string[] {
  return db
    .all<{ class_id: string; roles: string }>(
      "SELECT class_id, roles FROM conversation_class WHERE conversation_id = @conversationId",
      { conversationId },
    )
    .map(({ class_id, roles }) => `${class_id} ${(JSON.parse(roles) as string[]).toSorted().join()}`)
    .sort();
}
