import { compareShallow, reaction } from "mobx";
import { messagingGraphqlClient } from "../../core/api/messaging_graphql_client";
import { ask } from "../graphql/ask";
import * as documents from "../graphql/documents";
import type { ReadEdge } from "../graphql/records";
import { retryQuietly } from "../graphql/watched_request";
import { conversations } from "./conversations";
import type { PagedField } from "./edges";
import { hearNews } from "./live_updates";

/**
 * For as long as somebody looks at it: loads what isn't here yet, also after messages may have been missed, and hears
 * who reads it. What is here stays in sight meanwhile.
 */
export function openConversation(id: string): () => void {
  hearNews();
  const conversation = conversations.of(id);
  const { connection } = conversations;
  if (!conversation.isLoaded || connection === undefined || conversation.loadedDuring !== connection) {
    void loadConversation(id);
  }
  const stopLoading = reaction(
    () => [conversations.connection, conversation.isBehind],
    ([current, isBehind]) => {
      if (isBehind || (current !== undefined && conversation.loadedDuring !== current)) void reload(id);
    },
    { equals: compareShallow },
  );
  // Who has seen a message is counted among them all.
  const stopCompleting = reaction(
    () => [conversation.peopleConnection?.pageInfo, conversation.readConnection?.pageInfo],
    () => {
      void loadMorePeopleConnections(id);
      void loadMoreReadConnections(id);
    },
    { equals: compareShallow, fireImmediately: true },
  );
  const stopHearing = messagingGraphqlClient.subscribe<{ conversationSeenStatus: ReadEdge }>(
    { query: documents.convSeenStatus, variables: { conversationId: id } },
    { next: ({ conversationSeenStatus }) => conversation.noteSeen(conversationSeenStatus) },
  );
  // What is in sight looks complete.
  const stopRetrying = retryQuietly(conversation.requests.of("load"), () => conversation.isLoaded);
  return () => {
    stopLoading();
    stopCompleting();
    stopHearing();
    stopRetrying();
  };
}

/** With its newest messages. */
export async function loadConversation(id: string): Promise<boolean> {
  return !conversations.of(id).requests.of("load").isLoading && reload(id);
}

function reload(id: string): Promise<boolean> {
  const conversation = conversations.of(id);
  const { connection } = conversations;
  return conversation.requests.of("load").restart(
    () =>
      ask(
        documents.ConversationQuery,
        { conversationId: id },
        { onTimed: (timing) => (conversation.loadTiming = timing) },
      ),
    ({ conversation: record }) => {
      conversation.takeWhole(record, connection === conversations.connection ? connection : undefined);
      conversations.show(conversation);
    },
  );
}

/** The next page of older messages. */
export async function loadMoreConversation(id: string): Promise<boolean> {
  const conversation = conversations.of(id);
  const pageInfo = conversation.messagesConnection?.pageInfo;
  if (!pageInfo?.hasNextPage) return false;
  const variables = { conversationId: id, messagesCursor: pageInfo.endCursor };
  return conversation.requests.of("loadMore").run(
    () => ask(documents.ConversationQuery, variables),
    ({ conversation: record }) => {
      // Otherwise the messages to which it would be added have been loaded anew.
      const isNext = conversation.messagesConnection?.pageInfo?.endCursor === pageInfo.endCursor;
      if (isNext) conversation.takeOlderMessages(record);
    },
  );
}

const PAGES = {
  people: ["peopleConnection", documents.ConversationPeoplePageQuery, "peopleCursor"],
  classes: ["classesConnection", documents.ConversationClassesPageQuery, "classesCursor"],
  read: ["readConnection", documents.ConversationReadPageQuery, "readCursor"],
  scheduledMessages: [
    "scheduledMessagesConnection",
    documents.ConversationScheduledMessagesPageQuery,
    "cursor",
  ],
} as const satisfies Record<string, [PagedField, typeof documents.ConversationPeoplePageQuery, string]>;

async function loadMoreConnections(id: string, kind: keyof typeof PAGES): Promise<boolean> {
  const conversation = conversations.of(id);
  const [field, query, cursor] = PAGES[kind];
  const pageInfo = conversation[field]?.pageInfo;
  if (!pageInfo?.hasNextPage) return false;
  return conversation.requests.of(kind).run(
    () => ask(query, { conversationId: id, [cursor]: pageInfo.endCursor }),
    ({ conversation: record }) => conversation.takePage(record),
  );
}

export const loadMorePeopleConnections = (id: string) => loadMoreConnections(id, "people");
export const loadMoreClassConnections = (id: string) => loadMoreConnections(id, "classes");
const loadMoreReadConnections = (id: string) => loadMoreConnections(id, "read");
export const loadMoreScheduledMessagesConnections = (id: string) =>
  loadMoreConnections(id, "scheduledMessages");
