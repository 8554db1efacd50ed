import { runInAction, when } from "mobx";
import { accountStore } from "../../core/account/account_store";
import { clearWithUser } from "../../core/store/user_data";
import { draftOf } from "../drafts/draft";
import { ask } from "../graphql/ask";
import * as documents from "../graphql/documents";
import type { DeliveredMessage, Item, Message } from "../graphql/records";
import { WatchedRequest, WatchedRequests } from "../graphql/watched_request";
import type { Conversation } from "./conversation";
import { conversations } from "./conversations";
import { keepInOutbox, takeFromOutbox } from "./outbox";
import { changeQuotes } from "./reply_link";

/** By the id of the message. */
const messageRemovals = new WatchedRequests();
export const messageHistoryLoads = new WatchedRequests();

clearWithUser({
  clearUserData() {
    messageRemovals.forget();
    messageHistoryLoads.forget();
  },
});

interface NewMessage {
  message: DeliveredMessage;
  tempId?: string | null;
}

/** One that has just been stored, by whomever: it comes over the connection, and as the answer to its sender. */
export async function storeNewMessage({ message, tempId }: NewMessage): Promise<void> {
  const { id, reachesStaff } = message.conversationEdge.conversation;
  const conversation = conversations.of(id);
  const isOwn = message.authorId === accountStore.authUser?.person_id;
  runInAction(() => {
    const pending = isOwn ? conversation.findPending(tempId) : undefined;
    if (pending && !pending.hasOtherWordsThan(message)) conversation.removePending(pending);
    const { readStatus, scheduledMessagesConnection } = conversation;
    const waiting = scheduledMessagesConnection?.edges ?? [];
    conversation.addMessage(message, isOwn, conversations.connection);
    conversation.reachesStaff = reachesStaff;
    // Its author has written it some time ago, and may not have seen what came since then.
    if (waiting.some((edge) => edge.scheduledMessageId === tempId)) conversation.readStatus = readStatus;
    // Who hides a conversation wants to be rid of the messages until then.
    if (conversation.isHidden) conversation.isHidden = false;
  });
  if (!conversations.rows) return;
  if (!conversation.isKnown) {
    const { requests } = conversation;
    // Another request is about to bring it into the list.
    if (requests.of("load").isLoading || requests.of("fields").isLoading) return;
    await requests.of("fields").run(
      () => ask(documents.ConversationFieldsQuery, { conversationId: id }),
      ({ conversation: record }) => conversation.takeChange(record),
    );
  }
  conversations.show(conversation);
}

/** What has changed about a message, or a page of its earlier forms. One that isn't here stays away. */
export function updateMessage({ message }: { message: DeliveredMessage }): void {
  takeNews(conversations.of(message.conversationEdge.conversation.id), message);
  changeQuotes(message);
}

function takeNews(conversation: Conversation, message: DeliveredMessage): void {
  const { conversationEdge: _, changedActionsConnection: page, ...news } = message;
  const held = conversation.findMessage(message.id)?.changedActionsConnection;
  const changedActionsConnection = page ? { ...page, edges: [...(held?.edges ?? []), ...page.edges] } : held;
  conversation.updateMessage({ ...news, changedActionsConnection });
}

/** The words move into a composer that stands in the message's place. */
export function beginEdit(conversationId: string, { id, content, item }: Message): void {
  const conversation = conversations.of(conversationId);
  // What the service hasn't taken is all new.
  const original = conversation.updatingMessages.has(id) ? undefined : conversation.findMessage(id);
  draftOf(conversationId, id).write({
    text: content,
    itemId: item?.id,
    itemEditCount: -1,
    itemUpdated: false,
    original: original && { text: original.content, itemId: original.item?.id },
  });
  draftOf(conversationId).write({ editingMessageId: id });
}

/**
 * Shows the new words at once. Resolves to whether the service has taken them; if not, they stay, with the error in
 * `updatingMessages`, until somebody tries again or discards them.
 */
export async function editMessage(
  conversationId: string,
  messageId: string,
  { content, item, itemUpdated = false }: { content: string; item?: Item | null; itemUpdated?: boolean },
): Promise<boolean> {
  const conversation = conversations.of(conversationId);
  const message = conversation.findMessage(messageId);
  const last = conversation.updatingMessages.get(messageId);
  draftOf(conversationId, messageId).clear();
  if (!message) return false;
  const isChanged = message.content !== content || message.item?.id !== item?.id || itemUpdated;
  if (!isChanged && !last) return false;

  const requestState = new WatchedRequest();
  const confirmed = last?.confirmed ?? { content: message.content, item: message.item };
  conversation.setUpdate(messageId, { changed: { content, item }, confirmed, requestState });
  keepInOutbox(conversationId, { ...message, content, item });
  // The history lacks the words of a moment ago.
  conversation.changeMessage(messageId, () => ({ content, item, changedActionsConnection: undefined }));
  const variables = { messageId, content, itemId: item?.id, itemUpdated };
  return requestState.run(
    async () => {
      // The service gets the words in the order in which they were written.
      await when(() => !last?.requestState.isLoading);
      return ask(documents.editMessage, variables);
    },
    (reply) => {
      const update = conversation.updatingMessages.get(messageId);
      if (update?.requestState === requestState) {
        conversation.setUpdate(messageId, undefined);
        takeFromOutbox(message);
      }
      // Later words are on their way, which stay in sight.
      if (reply.message) conversation.updateMessage(reply.message);
    },
  );
}

/** The message returns to the words that the service has. */
export function discardEdit(conversationId: string, messageId: string): void {
  const conversation = conversations.of(conversationId);
  const update = conversation.updatingMessages.get(messageId);
  const message = conversation.findMessage(messageId);
  if (message) takeFromOutbox(message);
  if (update) conversation.changeMessage(messageId, () => update.confirmed);
  conversation.setUpdate(messageId, undefined);
}

export function removeMessage(messageId: string): Promise<boolean> {
  return messageRemovals
    .of(messageId)
    .runOrTell(() => ask(documents.removeMessage, { messageId }), updateMessage);
}

/** Its earlier forms, the latest first: each call brings the next of them. */
export function loadMessageChangedActions(
  /** One's own, or one that an administrator looks at. */
  conversation: Conversation,
  messageId: string,
  cursor?: string | null,
): Promise<boolean> {
  return messageHistoryLoads.of(messageId).run(
    () => ask(documents.MessageChangedActionsQuery, { messageId, cursor: cursor ?? undefined }),
    ({ message }) => takeNews(conversation, message),
  );
}
