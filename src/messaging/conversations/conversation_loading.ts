import { accountStore } from "../../core/account/account_store";
import { draftOf, type Draft } from "../drafts/draft";
import { ask } from "../graphql/ask";
import * as documents from "../graphql/documents";
import type { Conversation } from "./conversation";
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
      forgetSent(conversation);
      conversations.show(conversation);
    },
  );
}

const opened = new WeakSet<Conversation>();

/**
 * Chromium stores only once a minute what has changed. After a crash words stand in the composer again that had been sent: where
 * this page first opens the conversation, they are its last message.
 */
function forgetSent(conversation: Conversation): void {
  if (opened.has(conversation)) return;
  opened.add(conversation);
  const draft = draftOf(conversation.id);
  if (isLastMessage(conversation, draft)) draft.clear();
}

/** Together with its quote: "Thank you!" may answer something else this time. */
export function isLastMessage({ messages }: Conversation, draft: Draft): boolean {
  // A private answer begins with a quote alone, and the last message may be removed.
  if (draft.isEmpty || draft.editingMessageId) return false;
  const { authorId, content, item, linkedConversationEdge: link } = messages[0]?.message ?? {};
  return (
    authorId === accountStore.authUser?.person_id &&
    content === draft.text &&
    item?.id === draft.itemId &&
    link?.linkedConversationMessageId === draft.replyTo?.messageId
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
