import { observableRef, runInAction } from "mobx";
import { accountStore } from "../../core/account/account_store";
import { clearWithUser } from "../../core/store/user_data";
import { ask } from "../graphql/ask";
import * as documents from "../graphql/documents";
import type { BlockUserEdge } from "../graphql/records";
import { WatchedRequest, WatchedRequests } from "../graphql/watched_request";
import type { Conversation } from "./conversation";
import { isGroupConversation } from "./conversation_utils";
import { conversations } from "./conversations";

/** From whom the person wants to hear nothing. */
class BlockedPeople {
  /** Nothing until they are loaded: before that nobody can tell whose messages to show. */
  @observableRef accessor ids: ReadonlySet<string> | undefined;
  readonly loadRequest = new WatchedRequest();
  /** By the id of whoever is being blocked, or not any more. */
  readonly updateRequests = new WatchedRequests();

  constructor() {
    clearWithUser(this);
  }

  clearUserData(): void {
    this.ids = undefined;
    this.loadRequest.forget();
    this.updateRequests.forget();
  }
}

export const blockedPeople = new BlockedPeople();

export function isUserBlocked(personId: string): boolean {
  return blockedPeople.ids?.has(personId) ?? false;
}

export function loadBlockedUsers(): Promise<boolean> {
  return blockedPeople.loadRequest.run(
    () => ask(documents.blockedUsers),
    ({ person }) => {
      blockedPeople.ids = new Set(person.blockUsersConnection.edges.map((edge) => edge.blockedPersonId));
    },
  );
}

export function updateUserBlockStatus(personId: string, isBlocked: boolean): Promise<boolean> {
  return blockedPeople.updateRequests
    .of(personId)
    .runOrTell(() => ask(documents.updateUserBlockStatus, { userId: personId, isBlocked }), updateBlockUser);
}

/** The person has blocked somebody, or somebody the person; or they no longer do. */
export function updateBlockUser({
  isBlocked,
  blockUserEdge: { personId, blockedPersonId },
}: {
  isBlocked: boolean;
  blockUserEdge: BlockUserEdge;
}): void {
  runInAction(() => {
    if (blockedPersonId === accountStore.authUser?.person_id) {
      for (const conversation of conversations.all()) {
        if (isWith(conversation, personId)) allowReplies(conversation, !isBlocked);
      }
      return;
    }
    // One alone would pass for the whole list, which tells of this one too once it is loaded.
    if (!blockedPeople.ids) return;
    const ids = new Set(blockedPeople.ids);
    if (isBlocked) ids.add(blockedPersonId);
    else ids.delete(blockedPersonId);
    blockedPeople.ids = ids;
  });
}

/** Their announcement, or a conversation with nobody else. */
function isWith(conversation: Conversation, personId: string): boolean {
  if (conversation.authorId === personId) return true;
  if (isGroupConversation(conversation)) return false;
  return conversation.peopleConnection?.edges.some((edge) => edge.personId === personId) ?? false;
}

function allowReplies(conversation: Conversation, canReply: boolean): void {
  const { permissions, settings } = conversation;
  if (!permissions || !settings || (canReply && !settings.repliesEnabled)) return;
  conversation.permissions = { ...permissions, canReply };
}
