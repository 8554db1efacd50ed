/*
 * Sends word to open conversations of how far somebody has read. tellOfReader publishes a function
 * on the topic that seenTopic names, and that function decides for the listener it is given what
 * they get: an edge with the last message read, or undefined.
 */
import { isOwner, type ConversationRow } from "../access/conversations";
import { publish } from "../graphql/topics";
import type { Service } from "../service";
import { findPerson } from "./people";
import { seesEverybody } from "./permissions";
import { presentPerson } from "./present_people";
import type { News } from "./topics";

export function seenTopic(conversationId: string): string {
  return `seen ${conversationId}`;
}

/** Tells whoever has the conversation open how far somebody has read it. */
export function tellOfReader(service: Service, row: ConversationRow, personId: string): void {
  const { conversation_id: conversationId } = row;
  // The join turns the stored number into a message id. Where no message matches, there is nothing
  // to tell.
  const [lastSeenMessageId] = service.db.column(
    `SELECT message_id FROM conversation_read JOIN message ON number = last_seen_number
     WHERE conversation_read.conversation_id = @conversationId AND person_id = @personId`,
    { conversationId, personId },
  );
  if (!lastSeenMessageId) return;
  const news: News = (reader) => {
    // By then their account may be gone.
    const person = findPerson(reader, personId);
    // Either the listener may see everybody in the conversation, or the person who has read is one
    // of its owners.
    return person && (seesEverybody(reader, row) || isOwner(service.db, personId, conversationId))
      ? {
          __typename: "ConversationReadStatusEdge",
          conversationId,
          personId,
          lastSeenMessageId,
          person: presentPerson(reader, person),
        }
      : undefined;
  };
  publish(service, seenTopic(conversationId), news);
}
