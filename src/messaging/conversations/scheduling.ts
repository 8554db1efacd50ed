import { GqlErrorType, GqlResultError } from "../../core/api/gql_error";
import { clearWithUser } from "../../core/store/user_data";
import { ask } from "../graphql/ask";
import * as documents from "../graphql/documents";
import type { ClassRecipient, DateTime, Item, ScheduledMessageEdge } from "../graphql/records";
import { WatchedRequest, WatchedRequests } from "../graphql/watched_request";
import { removeConversation } from "./conversation_changes";
import { loadConversation } from "./conversation_loading";
import { conversations } from "./conversations";

export const scheduleRequest = new WatchedRequest();
/** By the id of the scheduled message. */
export const cancelRequests = new WatchedRequests();

clearWithUser({
  clearUserData() {
    scheduleRequest.forget();
    cancelRequests.forget();
  },
});

/** A conversation, or those with whom a new one begins. */
type ScheduleTarget =
  | { conversationId: string }
  | {
      personRecipients: readonly string[];
      classRecipients: readonly ClassRecipient[];
      isClosedToGroup: boolean;
    };

/**
 * Resolves to the id of the conversation once the service has taken the message, be it at a later try; to nothing when
 * somebody gave up. Until then the words stay where they are.
 */
export async function scheduleMessage(
  target: ScheduleTarget,
  content: string,
  scheduledTime: DateTime,
  item: Item | null | undefined,
): Promise<string | undefined> {
  const variables = { ...target, content, scheduledTime, itemId: item?.id };
  const edge = await scheduleRequest.insist(() => ask(documents.scheduleMessage, variables));
  if (!edge) return undefined;
  const isNew = !("conversationId" in target);
  const id = isNew ? edge.scheduledMessage.conversationId : target.conversationId;
  if (!id) return undefined;
  if (isNew) await loadConversation(id);
  else addScheduled(id, { ...edge, conversationId: id });
  return id;
}

function addScheduled(conversationId: string, edge: ScheduledMessageEdge): void {
  const conversation = conversations.of(conversationId);
  const { edges = [], pageInfo } = conversation.scheduledMessagesConnection ?? {};
  // The service may have told of it already.
  if (edges.some(({ scheduledMessageId }) => scheduledMessageId === edge.scheduledMessageId)) return;
  const timeOf = ({ scheduledMessage }: ScheduledMessageEdge) =>
    Date.parse(`${scheduledMessage.scheduledTime}Z`);
  const place = edges.findIndex((other) => timeOf(other) > timeOf(edge));
  // Its page is still to come.
  if (place < 0 && pageInfo?.hasNextPage) return;
  const all = edges.toSpliced(place < 0 ? edges.length : place, 0, edge);
  conversation.scheduledMessagesConnection = { edges: all, pageInfo };
}

/** Resolves to whether it will not be sent: only then may its post go, too. A refusal is told. */
export function cancelScheduledMessage(scheduledMessageId: string, conversationId: string): Promise<boolean> {
  const conversation = conversations.of(conversationId);
  return cancelRequests.of(scheduledMessageId).runOrTell(
    async () => {
      const { isCanceled } = await ask(documents.cancelScheduledMessage, { scheduledMessageId });
      if (isCanceled) return;
      const errorCode = "ScheduledMessageSendTimeTooClose";
      throw new GqlResultError({ __typename: GqlErrorType.NotAllowed, errorCode });
    },
    () => {
      const { edges = [], pageInfo } = conversation.scheduledMessagesConnection ?? {};
      const others = edges.filter((edge) => edge.scheduledMessageId !== scheduledMessageId);
      conversation.scheduledMessagesConnection = { edges: others, pageInfo };
      // It was to be the first message of all.
      if (!others.length && !conversation.messages.length) removeConversation({ conversation });
    },
  );
}
