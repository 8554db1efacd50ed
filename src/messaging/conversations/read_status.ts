import { runInAction } from "mobx";
import { accountStore } from "../../core/account/account_store";
import { ask, askForAll } from "../graphql/ask";
import * as documents from "../graphql/documents";
import { getLastMessage } from "./conversation_utils";
import { conversations } from "./conversations";

/** The person has everything in sight. Does nothing when that was known. */
export async function updateConvReadStatus(conversationId: string): Promise<void> {
  const conversation = conversations.of(conversationId);
  const last = getLastMessage(conversation);
  if (!last || !conversation.permissions?.canUpdateReadStatus) return;
  const { lastSeenMessageId, unreadCount = 0 } = conversation.readStatus ?? {};
  if (lastSeenMessageId === last.id && unreadCount <= 0) return;
  const hasNews = lastSeenMessageId !== last.id && last.authorId !== accountStore.authUser?.person_id;
  runInAction(() => {
    conversation.readStatus = { ...conversation.readStatus, unreadCount: 0, lastSeenMessageId: last.id };
    conversation.lastSeenBeforeId = hasNews ? lastSeenMessageId : undefined;
  });
  const seenMessageCount = conversation.messageCount ?? 0;
  const variables = { conversationId, lastSeenMessageId: last.id, seenMessageCount };
  try {
    await ask(documents.updateConvReadStatus, variables, { onlyNow: true });
  } catch {
    // It is said again the next time that somebody looks.
    conversation.readStatus = { lastSeenMessageId };
  }
}

/** The newest; whoever has more unread sees the others put right when the list is loaded again. */
const MOST_RENEWED = 30;

/** The sum of what is unread has fallen: some of it may have been read on another device. */
export async function renewReadStatuses(): Promise<void> {
  const unread = conversations.list
    .filter(({ id, readStatus }) => id !== conversations.welcome?.id && readStatus?.unreadCount)
    .slice(0, MOST_RENEWED);
  if (!unread.length) return;
  // At worst a number stays too large.
  const reply = await askForAll(documents.readStatusesOf(unread.map(({ id }) => id))).catch(() => ({}));
  for (const { conversation } of Object.values(reply)) conversations.take(conversation);
}

/** From now on nothing in it is new. */
export function resetPreviousLastSeen(conversationId: string): void {
  conversations.of(conversationId).lastSeenBeforeId = undefined;
}
