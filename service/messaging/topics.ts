import { publish } from "../graphql/topics";
import type { Service } from "../service";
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

/** Tells something to each of the people who listen; what concerns a conversation only where they may read it. */
export function tell(
  service: Service,
  field: PersonalTopic,
  people: string[],
  present: News,
  conversationId?: string,
): void {
  const news: News = (viewer) =>
    conversationId === undefined || viewer.reaches(conversationId) ? present(viewer) : undefined;
  for (const personId of people) publish(service, topicOf(field, personId), news);
}
