import type { ReplyLink } from "../drafts/draft";
import type { LinkedConversationEdge } from "../graphql/records";

/** As a message has it. */
export function toLinkedEdge(link?: ReplyLink): LinkedConversationEdge | undefined {
  return (
    link && {
      conversationId: link.id,
      linkedConversationSnippet: link.snippet,
      linkedConversationTimestamp: link.timestamp,
      linkedConversationMessageId: link.messageId,
      linkedConversationMessageHasItem: link.messageHasItem,
    }
  );
}

/** As a draft has it. */
export function toReplyLink(edge?: LinkedConversationEdge | null): ReplyLink | undefined {
  return edge
    ? {
        id: edge.conversationId,
        snippet: edge.linkedConversationSnippet ?? undefined,
        timestamp: edge.linkedConversationTimestamp ?? undefined,
        messageId: edge.linkedConversationMessageId ?? undefined,
        messageHasItem: edge.linkedConversationMessageHasItem ?? undefined,
      }
    : undefined;
}

/** As it is sent. */
export function toLinkVariables(edge?: LinkedConversationEdge | null) {
  return {
    linkedConversationId: edge?.conversationId,
    linkedConversationSnippet: edge?.linkedConversationSnippet,
    linkedConversationTimestamp: edge?.linkedConversationTimestamp,
    linkedConversationMessageId: edge?.linkedConversationMessageId,
  };
}
