import { ask } from "../graphql/ask";
import * as documents from "../graphql/documents";
import { conversations } from "./conversations";
import type { PagedField } from "./edges";

/** With its newest messages. */
export async function loadConversation(id: string): Promise<boolean> {
  return !conversations.of(id).requests.of("load").isLoading && reloadConversation(id);
}

export function reloadConversation(id: string): Promise<boolean> {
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

/** The next page of its people, classes or the like. */
export async function loadMoreConnections(id: string, kind: keyof typeof PAGES): Promise<boolean> {
  const conversation = conversations.of(id);
  const [field, query, cursor] = PAGES[kind];
  const pageInfo = conversation[field]?.pageInfo;
  if (!pageInfo?.hasNextPage) return false;
  return conversation.requests.of(kind).run(
    () => ask(query, { conversationId: id, [cursor]: pageInfo.endCursor }),
    ({ conversation: record }) => conversation.takePage(record),
  );
}
