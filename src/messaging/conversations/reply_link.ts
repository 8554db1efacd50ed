import { observable } from "mobx";
import { clearWithUser } from "../../core/store/user_data";
import type { ReplyLink } from "../drafts/draft";
import type { LinkedConversationEdge, Message } from "../graphql/records";

/** What messages say that have changed since they were quoted, by their ids. */
const changed = observable.map<string, Partial<LinkedConversationEdge>>({}, { deep: false });
clearWithUser({ clearUserData: () => changed.clear() });

/** A message was edited or removed: so is what others quote of it. */
export function changeQuotes({ id, content, item }: Pick<Message, "id" | "content" | "item">): void {
  const words = { linkedConversationSnippet: content, linkedConversationMessageHasItem: Boolean(item) };
  changed.set(id, words);
}

/** The quote as the message reads now. For an `observer`. */
export function quoteOf(link: LinkedConversationEdge): LinkedConversationEdge {
  return { ...link, ...changed.get(link.linkedConversationMessageId ?? "") };
}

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
