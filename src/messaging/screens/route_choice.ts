import { DRAFT_CONVERSATION_ID } from "../graphql/placeholder_ids";
import { isPlaceholderConversationId } from "../graphql/placeholder_ids";
import { WELCOME_CONVERSATION_ID } from "../conversations/welcome_message";

export interface ShownConversations {
  /** In the address. */
  openId?: string;
  /** From top to bottom; nothing while they load. */
  listedIds?: readonly string[];
  isWidescreen: boolean;
  /** The list shows a part, or what a search has found. */
  hasFilter: boolean;
  /** Somebody types, and the list is about to be another one. */
  isSearching: boolean;
  /** With these words for beginners, empty lists explain themselves. */
  hasReplyEducation: boolean;
}

/** Which conversation to show instead; an empty text for the list alone, nothing when all is well. */
export function chooseConversation(shown: ShownConversations): string | undefined {
  const { openId, listedIds, isWidescreen, hasFilter, isSearching, hasReplyEducation } = shown;
  // What somebody is writing stays.
  if (isSearching) return openId && !isPlaceholderConversationId(openId) ? "" : undefined;
  if (hasReplyEducation && openId === WELCOME_CONVERSATION_ID) return "";
  if (!isWidescreen || openId || !listedIds) return undefined;
  if (listedIds.length) return listedIds[0];
  return hasFilter || hasReplyEducation ? undefined : DRAFT_CONVERSATION_ID;
}
