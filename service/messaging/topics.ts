import type { ConversationRow } from "../access/conversations";
import { publish } from "../graphql/topics";
import type { Service } from "../service";
import { conversationRow } from "./rows";
import type { Viewer } from "./viewer";

/** The subscriptions that a page keeps open. Each has a topic for each person. */
export type PersonalTopic =
  | "newMessages"
  | "messageUpdates"
  | "conversationUpdates"
  | "removeConversation"
  | "blockStatus"
  | "unreadMessagingCount";

export function topicOf(field: PersonalTopic, personId: string): string {
  return `${field} ${personId}`;
}

/** What a topic carries: each device that listens gets it in the form that is right there, or not at all. */
export type News = (viewer: Viewer) => object | undefined;

/** Tells something to each of the people who listen. */
export function tell(service: Service, field: PersonalTopic, people: string[], news: News): void {
  for (const personId of people) publish(service, topicOf(field, personId), news);
}

/**
 * Tells them what has changed in a conversation. It is looked up when their turn comes: by then they may have left it, or somebody
 * may have taken back the words.
 */
export function tellReaders(
  service: Service,
  field: PersonalTopic,
  people: string[],
  conversationId: string,
  present: (viewer: Viewer, row: ConversationRow) => object,
): void {
  tell(service, field, people, (viewer) =>
    viewer.reads(conversationId) ? present(viewer, conversationRow(viewer.db, conversationId)!) : undefined,
  );
}
