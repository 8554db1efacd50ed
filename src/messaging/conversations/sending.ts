import { when } from "mobx";
import { accountStore } from "../../core/account/account_store";
import { ApiError, ClientNetworkError, OutdatedError } from "../../core/api/api_error";
import { draftOf } from "../drafts/draft";
import { ask } from "../graphql/ask";
import * as documents from "../graphql/documents";
import type { Item, LinkedConversationEdge, Message } from "../graphql/records";
import type { Conversation } from "./conversation";
import { conversations } from "./conversations";
import { beginEdit, discardEdit, editMessage, storeNewMessage } from "./messages";
import { findOutbox, keepInOutbox, takeFromOutbox } from "./outbox";
import { toLinkedEdge, toLinkVariables, toReplyLink } from "./reply_link";
import { PendingMessage } from "./unconfirmed";

/** What is longer can't outlive its page. */
const LONGEST_KEPT = 10_000;

let lastTempId = 0;

/** The time in milliseconds. Two messages of the same moment get two, or the service would take them for one. */
export function newTempId(): string {
  lastTempId = Math.max(Date.now(), lastTempId + 1);
  return String(lastTempId);
}

/**
 * Shows a message at once, and sends it once those before it have gone. If it stands in the conversation's draft, that
 * is emptied, and the message to which it answers goes with it.
 *
 * Resolves when it has arrived or failed. Then it waits until somebody tries again, the connection is back, or its author
 * opens a new page; another text with its `tempId` takes its place.
 */
export async function sendMessage(
  conversationId: string,
  content: string,
  tempId = newTempId(),
  item?: Item | null,
): Promise<void> {
  const conversation = conversations.of(conversationId);
  const { pendingMessages } = conversation;
  const last = conversation.findPending(tempId);
  const message: Message = {
    id: tempId,
    content,
    createDate: new Date().toISOString().slice(0, -1),
    authorId: accountStore.authUser?.person_id ?? "",
    item,
    linkedConversationEdge: last
      ? last.message.linkedConversationEdge
      : takeFromDraft(conversationId, content, item),
  };
  const pending = new PendingMessage(message, last);
  last?.end();
  keepInOutbox(conversationId, message);
  conversation.pendingMessages = last
    ? pendingMessages.map((other) => (other === last ? pending : other))
    : [...pendingMessages, pending];
  void sendWaiting(conversation);
  await when(() => !pending.requestState.isLoading);
}

/** What else somebody writes there is still to be sent. */
function takeFromDraft(
  conversationId: string,
  content: string,
  item?: Item | null,
): LinkedConversationEdge | undefined {
  const draft = draftOf(conversationId);
  if (draft.text !== content || draft.itemId !== item?.id) return undefined;
  const link = toLinkedEdge(draft.replyTo);
  draft.clear();
  return link;
}

/** Somebody doesn't want to send it any more. */
export function discardPendingMessage(conversationId: string, tempId: string): void {
  const conversation = conversations.of(conversationId);
  const pending = conversation.findPending(tempId);
  if (pending) conversation.removePending(pending);
}

/** Nobody wants to send it as it is, but its words stay: in the composer below, where nothing else is in their way. */
export function takeBack(conversationId: string, message: Message): void {
  const draft = draftOf(conversationId);
  if (!draft.isEmpty) return beginEdit(conversationId, message);
  const { content, item, linkedConversationEdge } = message;
  draft.write({ text: content, itemId: item?.id, replyTo: toReplyLink(linkedConversationEdge) });
  discardPendingMessage(conversationId, message.id);
  return undefined;
}

/** Nobody wants to change the message any more. One that isn't sent goes, too. */
export function endEdit(conversationId: string, messageId: string): void {
  draftOf(conversationId).write({ editingMessageId: undefined });
  draftOf(conversationId, messageId).clear();
  if (messageId.startsWith("msg")) discardEdit(conversationId, messageId);
  else discardPendingMessage(conversationId, messageId);
}

/**
 * Somebody has removed the message, or its author from the conversation: new words wait in the composer below. Those that
 * the message had said already don't: one press there would send them again.
 */
export function takeEditBack(conversationId: string): void {
  const draft = draftOf(conversationId);
  const { editingMessageId } = draft;
  if (!editingMessageId) return;
  const { text, itemId, hasNews } = draftOf(conversationId, editingMessageId);
  endEdit(conversationId, editingMessageId);
  if (hasNews) draft.add({ text, itemId });
}

/** Of pages and sign-ins that ended before the answer came. Under the same id none of them arrives twice. */
export function sendOutbox(): void {
  for (const { conversationId, message } of findOutbox(accountStore.authUser?.person_id ?? "")) {
    if (message.id.startsWith("msg")) {
      // New words for one that had arrived before. It isn't here yet, so they wait in its composer.
      beginEdit(conversationId, message);
      takeFromOutbox(message);
      continue;
    }
    const conversation = conversations.of(conversationId);
    if (conversation.findPending(message.id)) continue;
    const pending = new PendingMessage(message);
    // Its author was just changing it, and goes on with that.
    if (draftOf(conversationId).editingMessageId === message.id) pending.end();
    conversation.pendingMessages = [...conversation.pendingMessages, pending];
    void sendWaiting(conversation);
  }
}

/** The connection is back. */
export function sendLostMessages(): void {
  for (const conversation of conversations.all()) {
    if (conversation.pendingMessages.some(isLost)) void sendWaiting(conversation);
  }
}

/** No answer came; it may even have arrived. */
function isLost({ requestState }: PendingMessage): boolean {
  return requestState.error instanceof ClientNetworkError;
}

const busy = new WeakSet<Conversation>();

/** One after the other, the lost ones first: nobody should read an answer before its question. */
async function sendWaiting(conversation: Conversation): Promise<void> {
  const waiting = () => conversation.pendingMessages.filter(({ requestState }) => requestState.isLoading);
  conversation.pendingMessages.filter(isLost).forEach((pending) => pending.wait());
  if (busy.has(conversation)) return;
  busy.add(conversation);
  try {
    for (let [next] = waiting(); next; [next] = waiting()) {
      const { connection } = conversations;
      const error = await send(conversation, next);
      if (error instanceof OutdatedError) return;
      // Where only the answer got lost, the message itself may have come back meanwhile.
      if (!error || !conversation.pendingMessages.includes(next)) continue;
      // A connection that has come back since then is worth another try.
      const isBack = conversations.connection !== undefined && conversations.connection !== connection;
      if (error instanceof ClientNetworkError && isBack) continue;
      // Those behind a lost one would fare no better.
      const failed = error instanceof ClientNetworkError ? waiting() : [next];
      failed.forEach((pending) => pending.fail(error, () => sendWaiting(conversation)));
    }
  } finally {
    busy.delete(conversation);
  }
}

async function send(conversation: Conversation, pending: PendingMessage): Promise<ApiError | undefined> {
  const { content, item, linkedConversationEdge: link } = pending.message;
  try {
    const variables = {
      conversationId: conversation.id,
      content,
      tempId: pending.tempId,
      ...toLinkVariables(link),
      itemId: item?.id,
    };
    // Those that get lost wait in their conversation, and go out from there.
    const options = { keepalive: content.length < LONGEST_KEPT, onlyNow: true };
    const reply = await ask(documents.sendMessage, variables, options);
    await storeNewMessage(reply);
    if (pending.hasOtherWordsThan(reply.message)) {
      conversation.removePending(pending);
      await editMessage(conversation.id, reply.messageId, { content, item });
    }
    return undefined;
  } catch (error) {
    if (error instanceof ApiError) return error;
    throw error;
  }
}
