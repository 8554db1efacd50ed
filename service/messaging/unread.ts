import { IS_ARCHIVED, IS_HIDDEN, IS_SHOWN, IS_WITHIN_REACH, takesPart } from "../access/conversations";
import { inBackground } from "../background";
import type { Database } from "../database/database";
import { publish } from "../graphql/topics";
import { nextTurn } from "../pauses";
import type { Service } from "../service";
import { topicOf } from "./topics";

/** What others have written in the conversations of the person's list and they have not read. */
export function countUnread(db: Database, personId: string, deviceClassId?: string): number {
  return db.count(
    `SELECT coalesce(sum((
       SELECT count(*) FROM message WHERE message.conversation_id = conversation.conversation_id
         AND number > coalesce(last_seen_number, 0) AND message.author_id != @personId)), 0)
     FROM conversation LEFT JOIN conversation_read AS mine
       ON mine.conversation_id = conversation.conversation_id AND mine.person_id = @personId
     WHERE ${takesPart(db, personId)} AND last_number > coalesce(last_seen_number, 0)
       AND ${IS_SHOWN} AND NOT ${IS_HIDDEN} AND NOT ${IS_ARCHIVED} AND ${IS_WITHIN_REACH}`,
    { personId, deviceClassId },
  );
}

export function countUnreadIn(
  db: Database,
  personId: string,
  conversationId: string,
  lastSeenNumber: number,
): number {
  return db.count(
    `SELECT count(*) FROM message
     WHERE conversation_id = @conversationId AND number > @lastSeenNumber AND author_id != @personId`,
    { personId, conversationId, lastSeenNumber },
  );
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
