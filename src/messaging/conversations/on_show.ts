import { compareShallow, reaction } from "mobx";
import { messagingGraphqlClient } from "../../core/api/messaging_graphql_client";
import * as documents from "../graphql/documents";
import type { ReadEdge } from "../graphql/records";
import { retryQuietly } from "../graphql/watched_request";
import type { Conversation } from "./conversation";
import { loadConversation, loadMoreConnections, reloadConversation } from "./conversation_loading";
import { conversations } from "./conversations";
import { loadList } from "./list_loading";
import { hearNews } from "./live_updates";

// What screens begin with. From then on the page hears what is new.

/** The list, for the current filter. */
export function loadConversations(): Promise<boolean> {
  hearNews();
  return loadList();
}

/**
 * For as long as somebody looks at it: loads what isn't here yet, also after messages may have been missed, and hears
 * who reads it. What is here stays in sight meanwhile.
 */
export function openConversation(id: string): () => void {
  hearNews();
  const conversation = conversations.of(id);
  const { connection } = conversations;
  const isCurrent = connection !== undefined && conversation.loadedDuring === connection;
  if (!conversation.isLoaded || !isCurrent || mayHaveOpened(conversation)) void loadConversation(id);
  const stopLoading = reaction(
    () => [conversations.connection, conversation.isBehind],
    ([current, isBehind]) => {
      if (isBehind || (current !== undefined && conversation.loadedDuring !== current))
        void reloadConversation(id);
    },
    { equals: compareShallow },
  );
  // Who has seen a message is counted among them all.
  const stopCompleting = reaction(
    () => [conversation.peopleConnection?.pageInfo, conversation.readConnection?.pageInfo],
    () => {
      void loadMoreConnections(id, "people");
      void loadMoreConnections(id, "read");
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

/** A teacher who had left may be back in the class, of which open pages don't hear. */
function mayHaveOpened({ isClosedToGroup, permissions, reachesStaff }: Conversation): boolean {
  return !isClosedToGroup && !(permissions?.canReply && reachesStaff);
}
