import { ask } from "../graphql/ask";
import * as documents from "../graphql/documents";
import type { ClassRecipient } from "../graphql/records";
import type { ConversationRequest } from "./conversation";
import { updateConversation } from "./conversation_changes";
import { conversations } from "./conversations";

/**
 * Each request stands in `requests` of the conversation, under the name of what it does. Whoever asked for it may have
 * closed the drawer by the time it is refused, so it says so itself. Resolves to whether it was done.
 */
function change<Reply>(
  conversationId: string,
  name: ConversationRequest,
  request: () => Promise<Reply>,
  take: (reply: Reply) => void,
): Promise<boolean> {
  return conversations.of(conversationId).requests.of(name).runOrTell(request, take);
}

/** Somebody becomes an owner, or no longer is one. */
export function updateOwnership(
  userId: string,
  conversationId: string,
  ownershipRevoked: boolean,
): Promise<boolean> {
  const variables = { userId, ownershipRevoked, conversationId };
  const request = () => ask(documents.updateConversationPersonOwner, variables);
  return change(conversationId, `own ${userId}`, request, ({ conversation: { ownerIds } }) => {
    const conversation = conversations.of(conversationId);
    const { peopleConnection: people } = conversation;
    const edges = people?.edges.map((edge) => ({ ...edge, isOwner: ownerIds.includes(edge.personId) }));
    conversation.ownerIds = ownerIds;
    conversation.peopleConnection = edges && { ...people, edges };
  });
}

/** The editor of the label tells of a failure itself. */
export function updateConversationLabel(conversationId: string, label: string): Promise<boolean> {
  const conversation = conversations.of(conversationId);
  return conversation.requests.of("updateConversationLabel").run(
    () => ask(documents.updateConversationLabel, { conversationId, label }),
    () => (conversation.label = label),
  );
}

/** Makes an announcement of it, or lets everybody write again. */
export function updateConversationIsClosedToGroup(id: string, isClosedToGroup: boolean): Promise<boolean> {
  const variables = { conversationId: id, isClosedToGroup };
  const request = () => ask(documents.updateConversationIsClosedToGroup, variables);
  return change(id, "updateIsClosedToGroup", request, updateConversation);
}

/** Of a person or a class. */
export function audienceKey(audience: string | ClassRecipient): string {
  return typeof audience === "string" ? audience : `${audience.classId}-${audience.roles.join(",")}`;
}

/** By the id of a person, or a class with its roles. */
export function removeConversationAudience(id: string, audience: string | ClassRecipient): Promise<boolean> {
  const recipients =
    typeof audience === "string" ? { personRecipients: [audience] } : { classRecipients: [audience] };
  const variables = { conversationId: id, ...recipients };
  const request = () => ask(documents.removeConversationRecipients, variables);
  return change(id, `remove ${audienceKey(audience)}`, request, updateConversation);
}

export function addConversationAudience(
  id: string,
  audiences: { personRecipients?: readonly string[]; classRecipients?: readonly ClassRecipient[] },
): Promise<boolean> {
  const request = () => ask(documents.addConversationRecipients, { conversationId: id, ...audiences });
  return change(id, "addAudiences", request, updateConversation);
}

/** It changes lists at once, and returns if that fails. */
export async function setHidden(conversationId: string, isHidden: boolean): Promise<boolean> {
  const conversation = conversations.of(conversationId);
  const show = (isAway?: boolean) => (conversation.isHidden = isAway);
  return conversation.requests.of("visibility").runOrTell(
    async () => {
      const before = conversation.isHidden;
      show(isHidden);
      try {
        await ask(documents.updateConversationVisibility, { conversationId, isHidden });
      } catch (error) {
        show(before);
        throw error;
      }
    },
    () => {
      if (isHidden) conversations.lastHiddenConversation = conversation;
    },
  );
}

/** For everybody: nobody can write there as long as it is. */
export function setArchived(id: string, isArchived: boolean): Promise<boolean> {
  const conversation = conversations.of(id);
  const variables = { conversationId: id, repliesEnabled: !isArchived };
  const request = () => ask(documents.updateConversationReplies, variables);
  return change(id, "updateReplies", request, (reply) => {
    conversation.takeChange(reply.conversation);
    if (isArchived) conversations.lastHiddenConversation = conversation;
  });
}
