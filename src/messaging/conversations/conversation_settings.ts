import { runInAction } from "mobx";
import { ask } from "../graphql/ask";
import * as documents from "../graphql/documents";
import type { ClassRecipient } from "../graphql/records";
import { updateConversation } from "./conversation_changes";
import { conversations } from "./conversations";

// Each request stands in `requests` of the conversation, under the name of what it does. Whoever asked for it may have
// closed the drawer by the time it is refused, so it says so itself.

/** Somebody becomes an owner, or no longer is one. */
export async function updateOwnership(
  personId: string,
  conversationId: string,
  ownershipRevoked: boolean,
): Promise<boolean> {
  const conversation = conversations.of(conversationId);
  return conversation.requests.of("updateConversationPersonOwner").runOrTell(
    () =>
      ask(documents.updateConversationPersonOwner, { userId: personId, conversationId, ownershipRevoked }),
    ({ conversation: { ownerIds } }) => {
      const { peopleConnection } = conversation;
      conversation.ownerIds = ownerIds;
      if (!peopleConnection) return;
      const edges = peopleConnection.edges.map((edge) =>
        edge.personId === personId ? { ...edge, isOwner: !ownershipRevoked } : edge,
      );
      conversation.peopleConnection = { ...peopleConnection, edges };
    },
  );
}

export async function updateConversationLabel(conversationId: string, label: string): Promise<boolean> {
  const conversation = conversations.of(conversationId);
  return conversation.requests.of("updateConversationLabel").run(
    () => ask(documents.updateConversationLabel, { conversationId, label }),
    () => (conversation.label = label),
  );
}

/** Makes an announcement of it, or lets everybody write again. */
export async function updateConversationIsClosedToGroup(
  conversationId: string,
  isClosedToGroup: boolean,
): Promise<boolean> {
  return conversations
    .of(conversationId)
    .requests.of("updateIsClosedToGroup")
    .runOrTell(
      () => ask(documents.updateConversationIsClosedToGroup, { conversationId, isClosedToGroup }),
      updateConversation,
    );
}

/** Of a person or a class. */
export function audienceKey(audience: string | ClassRecipient): string {
  return typeof audience === "string" ? audience : `${audience.classId}-${audience.roles.join(",")}`;
}

/** By the id of a person, or a class with its roles. */
export async function removeConversationAudience(
  conversationId: string,
  audience: string | ClassRecipient,
): Promise<boolean> {
  const recipients =
    typeof audience === "string" ? { personRecipients: [audience] } : { classRecipients: [audience] };
  return conversations
    .of(conversationId)
    .requests.of(`remove ${audienceKey(audience)}`)
    .runOrTell(
      () => ask(documents.removeConversationRecipients, { conversationId, ...recipients }),
      updateConversation,
    );
}

export async function addConversationAudience(
  conversationId: string,
  audiences: { personRecipients?: readonly string[]; classRecipients?: readonly ClassRecipient[] },
): Promise<boolean> {
  return conversations
    .of(conversationId)
    .requests.of("addAudiences")
    .runOrTell(
      () => ask(documents.addConversationRecipients, { conversationId, ...audiences }),
      updateConversation,
    );
}

/** It leaves the list at once, and comes back if that fails. */
export const hideConversation = (conversationId: string) => setHidden(conversationId, true);
export const unhideConversation = (conversationId: string) => setHidden(conversationId, false);

async function setHidden(conversationId: string, isHidden: boolean): Promise<boolean> {
  const conversation = conversations.of(conversationId);
  const show = (isAway?: boolean) => runInAction(() => (conversation.isHidden = isAway));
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

/** Archives it for everybody: nobody can write there any more. */
export const closeConversation = (conversationId: string) => setRepliesEnabled(conversationId, false);
export const reopenConversation = (conversationId: string) => setRepliesEnabled(conversationId, true);

async function setRepliesEnabled(conversationId: string, repliesEnabled: boolean): Promise<boolean> {
  const conversation = conversations.of(conversationId);
  return conversation.requests.of("updateReplies").runOrTell(
    () => ask(documents.updateConversationReplies, { conversationId, repliesEnabled }),
    ({ conversation: record }) => {
      conversation.takeChange(record);
      if (!repliesEnabled) conversations.lastHiddenConversation = conversation;
    },
  );
}
