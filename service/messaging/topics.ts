import { publish } from "../graphql/topics";
import type { Service } from "../service";
import { Viewer } from "./viewer";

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

/** Tells something to each of the people who listen, in the form that is right for them. */
export function tell(
  service: Service,
  field: PersonalTopic,
  people: string[],
  present: (viewer: Viewer) => object,
): void {
  for (const personId of people) {
    const topic = topicOf(field, personId);
    if (service.events.listenerCount(topic)) publish(service, topic, present(new Viewer(service, personId)));
  }
}
