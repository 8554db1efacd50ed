import { IS_ARCHIVED, IS_HIDDEN, IS_SHOWN, IS_WITHIN_REACH, takesPart } from "../access/conversations";
import { inBackground } from "../background";
import type { Database } from "../database/database";
import { publish } from "../graphql/topics";
import { nextTurn } from "../pauses";
import type { Service } from "../service";
import { topicOf } from "./topics";

/** The last message that isn't new to @personId: they have read it, or it was settled before they took over. */
const LAST_KNOWN = `max(
  ifnull((SELECT last_seen_number FROM conversation_read AS seen
    WHERE seen.conversation_id = conversation.conversation_id AND seen.person_id = @personId), 0),
  ifnull((SELECT settled_number FROM conversation_person AS own
    WHERE own.conversation_id = conversation.conversation_id AND own.person_id = @personId), 0))`;

const UNREAD = `SELECT count(*) FROM message
  WHERE message.conversation_id = conversation.conversation_id AND number > ${LAST_KNOWN} AND message.author_id != @personId`;

/** What others have written in the conversations of the person's list and they have not read. */
export function countUnread(db: Database, personId: string, deviceClassId?: string): number {
  return db.count(
    `SELECT coalesce(sum((${UNREAD})), 0) FROM conversation
     WHERE ${takesPart(db, personId)} AND last_number > ${LAST_KNOWN}
       AND ${IS_SHOWN} AND NOT ${IS_HIDDEN} AND NOT ${IS_ARCHIVED} AND ${IS_WITHIN_REACH}`,
    { personId, deviceClassId },
  );
}

export function countUnreadIn(db: Database, personId: string, conversationId: string): number {
  return db.count(`SELECT (${UNREAD}) FROM conversation WHERE conversation_id = @conversationId`, {
    personId,
    conversationId,
  });
}

/** Tells people's pages how many messages wait for them now. The messages themselves go first. */
export function publishUnread(service: Service, ...people: string[]): void {
  const { db, events } = service;
  inBackground(service, "Counting unread messages", async () => {
    for (const personId of people) {
      const topic = topicOf("unreadMessagingCount", personId);
      if (!events.listenerCount(topic)) continue;
      await nextTurn();
      publish(service, topic, { __typename: "CountPayload", count: countUnread(db, personId) });
    }
  });
}
