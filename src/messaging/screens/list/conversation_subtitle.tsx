/*
 * Finds the line below a conversation's name, for its row in the list and for the header of an
 * open one. Groups get a count or the announcement's owner, others the relationship of the other
 * person. The header has its own texts for groups and leaves the remaining cases to
 * `conversationSubtitle`; an empty object means that there is nothing to say.
 */
import type { ReactNode } from "react";
import { accountStore } from "../../../core/account/account_store";
import { flagStore } from "../../../core/flags/flag_store";
import { t } from "../../../strings";
import {
  getLastMessage,
  isAnnouncementRecipient,
  isGroupConversation,
} from "../../conversations/conversation_utils";

import { isDraftId } from "../../graphql/placeholder_ids";
import type { ConversationRecord } from "../../graphql/records";
import { peopleCache } from "../../people/people_cache";
import { personRecipients } from "../recipients/recipients";
import { describePerson } from "../recipients/describe_person";

interface Subtitle {
  text?: ReactNode;
  /** Whose icon stands before it. */
  role?: string;
}

/** How many there are, whose announcement it is, or how the other one belongs to the reader. */
export function conversationSubtitle(conversation: ConversationRecord): Subtitle {
  const { id, membersCount } = conversation;
  if (isDraftId(id)) return {};
  if (isGroupConversation(conversation)) {
    // Undefined before the first message; `nameOf` then finds nobody, and a recipient of
    // announcements gets no subtitle.
    const authorId = getLastMessage(conversation)?.authorId;
    if (isAnnouncementRecipient(conversation, accountStore.authUser?.person_id ?? "")) {
      const announcementOwner = nameOf(conversation, authorId);
      return announcementOwner ? { text: t("messaging:announcementContext", { announcementOwner }) } : {};
    }
    // A count of 0 is left out just like a missing one.
    return membersCount ? { text: t("messaging:membersContext", { count: membersCount }) } : {};
  }
  // The reader is taken out first, so the search below can't choose them. If all who remain are
  // owners, the first one is taken.
  const people = personRecipients(conversation, { withoutSelf: true });
  // Whoever looks into a conversation of others sees two: its title begins with the one who doesn't own it.
  const other = people.find(({ isOwner }) => !isOwner) ?? people[0];
  if (!other) return {};
  const { isDisconnected, relationship, role } = describePerson(other.id, { conversation });
  // Somebody disconnected gets a text without `role`, and so no role's icon.
  if (!isDisconnected) return { text: relationship, role };
  return {
    text: flagStore.isOn("messaging-gc-relationship-context-refactor")
      ? t("messaging:noLongerAssociated")
      : t("messaging:unconnected"),
  };
}

/** Below the name of an open conversation. */
export function conversationHeaderSubtitle(conversation: ConversationRecord): Subtitle {
  const { isClosedToGroup, authorId, membersCount } = conversation;
  if (isGroupConversation(conversation) && membersCount) {
    // One fewer than the members: 12 give 11 here, while the row in the list says 12.
    const count = membersCount - 1;
    if (!isClosedToGroup) return { text: t("messaging:groupChatHeaderSubtitle", { count }) };
    // Only the author of the announcement conversation gets the count; its other readers fall
    // through to the subtitle of the list.
    if (authorId === accountStore.authUser?.person_id) {
      return { text: t("messaging:announcementHeaderSubtitleSender", { count }) };
    }
  }
  return conversationSubtitle(conversation);
}

/**
 * Looks among the members, then the readers, then at the author, and last in the cache of people.
 * An edge without its `person` doesn't end the search, but the first person found does, even
 * without a `displayName`.
 */
export function nameOf(conversation: ConversationRecord, personId: string | undefined): string | undefined {
  if (!personId) return undefined;
  const edges = [
    ...(conversation.peopleConnection?.edges ?? []),
    ...(conversation.readConnection?.edges ?? []),
  ];
  const member = edges.find((edge) => edge.personId === personId)?.person;
  const author = conversation.author?.id === personId ? conversation.author : undefined;
  return (member ?? author ?? peopleCache.getCachedPerson(personId)?.person)?.displayName;
}
