/*
 * Looks for conversations that the person can no longer reach, among those for which a draft or an
 * unsent message is stored. Each one not yet known is asked for in turn, and a refusal marks it as
 * removed.
 */
import { runInAction } from "mobx";
import { accountStore } from "../../core/account/account_store";
import { GqlErrorType, isGqlErrorPayload } from "../../core/api/gql_error";
import { conversationsWithDrafts } from "../drafts/draft_storage";
import { ask } from "../graphql/ask";
import * as documents from "../graphql/documents";
import { conversations } from "./conversations";
import { findOutbox } from "./outbox";

/** Somebody may have been taken out of a conversation while they were away, and with words of theirs still to be sent. */
export async function findLostConversations(): Promise<void> {
  const personId = accountStore.authUser?.person_id ?? "";
  const sentTo = findOutbox(personId).map(({ conversationId }) => conversationId);
  for (const id of new Set([...conversationsWithDrafts(personId), ...sentTo])) {
    const conversation = conversations.of(id);
    if (conversation.isKnown) continue;
    // A failure becomes a value here, so one bad answer does not end the loop. A reply that
    // succeeds is not stored.
    const error = await ask(documents.ConversationFieldsQuery, { conversationId: id }).catch(
      (reason: unknown) => reason,
    );
    if (!isGone(error)) continue;
    runInAction(() => {
      // With several lost, `lastRemovedConversation` ends up as the last one found.
      conversation.isRemoved = true;
      conversations.lastRemovedConversation = conversation;
    });
  }
}

function isGone(error: unknown): boolean {
  const { underlyingError: payload } = error as { underlyingError?: unknown };
  // Other failures, such as a lost line, prove nothing and leave the conversation as it was.
  if (!isGqlErrorPayload(payload)) return false;
  return payload.__typename === GqlErrorType.NotAllowed || payload.__typename === GqlErrorType.NotFound;
}
