import { clearWithUser } from "../../core/store/user_data";
import type { ReplyLink } from "../drafts/draft";
import { ask } from "../graphql/ask";
import * as documents from "../graphql/documents";
import type { ClassRecipient, Item } from "../graphql/records";
import { WatchedRequest } from "../graphql/watched_request";
import type { Conversation } from "./conversation";
import { isGroupConversation } from "./conversation_utils";
import { loadConversation } from "./conversation_loading";
import { conversations } from "./conversations";
import { newTempId } from "./sending";
import { toLinkedEdge, toLinkVariables } from "./reply_link";

export const creationRequest = new WatchedRequest();
clearWithUser({ clearUserData: () => creationRequest.forget() });

interface NewConversation {
  isClosedToGroup: boolean;
  personRecipients: readonly string[];
  classRecipients?: readonly ClassRecipient[];
  label?: string;
  content: string;
  item?: Item | null;
  /** The message to which it answers in private. */
  replyTo?: ReplyLink;
}

/**
 * Resolves to its id once it is there, be it at a later try; to nothing when somebody gave up. The draft is the caller's
 * to clear then, and not before.
 */
export async function startConversation(wanted: NewConversation): Promise<string | undefined> {
  const { content, item, replyTo, ...others } = wanted;
  const variables = {
    ...others,
    initialMessageContent: content,
    initialMessageItemId: item?.id,
    initialMessageTempId: newTempId(),
    ...toLinkVariables(toLinkedEdge(replyTo)),
  };
  const reply = await creationRequest.insist(() => ask(documents.startConversation, variables));
  if (!reply) return undefined;
  await loadConversation(reply.conversationId);
  return reply.conversationId;
}

/** Of these two alone, where they still can write. */
export function retrieveEstablishedDirectConversation(
  personId: string,
  otherPersonId: string,
): Conversation | undefined {
  return [...conversations.all()].find((conversation) => {
    const people = conversation.peopleConnection?.edges.map((edge) => edge.personId) ?? [];
    return (
      !isGroupConversation(conversation) &&
      !conversation.isArchived &&
      !conversation.isRemoved &&
      people.length === 2 &&
      people.includes(personId) &&
      people.includes(otherPersonId)
    );
  });
}
