import { isPlaceholderConversationId, isReplyDraftId } from "../graphql/placeholder_ids";

/** What is being written stays on this device until it is sent. Kept under these keys, followed by whose it is. */
export const DraftStorageKey = {
  DRAFT_TEXT: "messaging:draftText",
  DRAFT_ITEM_ID: "messaging:draftItemId",
  DRAFT_ITEM_EDIT_COUNT: "messaging:draftItemEditCount",
  DRAFT_ITEM_UPDATED: "messaging:draftItemUpdated",
  DRAFT_PERSON_RECIPIENTS: "messaging:draftPersonRecipients",
  DRAFT_CLASS_ROLE_KEY_RECIPIENTS: "messaging:draftClassRoleKeyRecipients",
  DRAFT_PERSON_RELATIONSHIP_CONTEXT_MAP: "messaging:draftPersonRelationshipContextMap",
  EDITING_MESSAGE_ID: "messaging:isEditingMessage",
  HAS_SEEN_EDIT_WARNING: "messaging:hasSeenEditWarning",
  ORIGINAL_MESSAGE: "messaging:originalMessage",
  REPLY_ID: "messaging:replyId",
  UNANSWERED_MESSAGES: "messaging:unansweredMessages",
  VISIBLE_BLOCKED_MESSAGES: "messaging:visibleBlockedMessages",
} as const;
export type DraftStorageKey = (typeof DraftStorageKey)[keyof typeof DraftStorageKey];

const EMPTY_VALUES: Partial<Record<DraftStorageKey, string>> = {
  [DraftStorageKey.DRAFT_TEXT]: '""',
  [DraftStorageKey.DRAFT_ITEM_EDIT_COUNT]: "-1",
  [DraftStorageKey.DRAFT_ITEM_UPDATED]: "false",
  [DraftStorageKey.DRAFT_PERSON_RECIPIENTS]: "[]",
  [DraftStorageKey.DRAFT_CLASS_ROLE_KEY_RECIPIENTS]: "[]",
  [DraftStorageKey.UNANSWERED_MESSAGES]: "[]",
};

/** Of a person; of a conversation or a new draft; of a message that is being edited. */
type Scope = [personId?: string, conversationId?: string, messageId?: string];

export function draftStorageKey(key: DraftStorageKey, ...scope: Scope): string {
  return [key, ...scope].filter(Boolean).join(":");
}

/** Nothing when there is none, or none that can be read. */
export function getDraftValue<Value>(key: DraftStorageKey, ...scope: Scope): Value | undefined {
  return tolerate(() => {
    const text = localStorage.getItem(draftStorageKey(key, ...scope));
    return text === null ? undefined : ((JSON.parse(text) as Value | null) ?? undefined);
  });
}

export function setDraftValue(key: DraftStorageKey, value: unknown, ...scope: Scope): void {
  tolerate(() => localStorage.setItem(draftStorageKey(key, ...scope), JSON.stringify(value)));
}

export function removeDraftValue(key: DraftStorageKey, ...scope: Scope): void {
  tolerate(() => localStorage.removeItem(draftStorageKey(key, ...scope)));
}

/** In which somebody has begun to write. New ones have no id yet. */
export function conversationsWithDrafts(personId: string): string[] {
  const { DRAFT_TEXT, EDITING_MESSAGE_ID } = DraftStorageKey;
  const places = [DRAFT_TEXT, EDITING_MESSAGE_ID].flatMap((key) => placesWith(key, personId));
  return places.filter((id) => !isPlaceholderConversationId(id));
}

/** First private answers, whose conversations have still to begin. */
export function firstReplies(personId: string): string[] {
  return placesWith(DraftStorageKey.DRAFT_PERSON_RECIPIENTS, personId).filter(isReplyDraftId);
}

function placesWith(key: DraftStorageKey, personId: string): string[] {
  const start = `${draftStorageKey(key, personId)}:`;
  const keys = tolerate(() => Object.keys(localStorage)) ?? [];
  const places = keys.flatMap((one) => (one.startsWith(start) ? one.slice(start.length) : []));
  return places.filter((place) => !place.includes(":"));
}

/** Of that conversation, or only of the edit of one of its messages. */
export function clearConversationDrafts(personId: string, conversationId: string, messageId?: string): void {
  for (const key of Object.values(DraftStorageKey)) {
    removeDraftValue(key, personId, conversationId, messageId);
  }
}

/** They are left behind when a page ends at the wrong moment. */
export function cleanUpEmptyDrafts(): void {
  const empty = Object.entries(EMPTY_VALUES);
  for (const key of tolerate(() => Object.keys(localStorage)) ?? []) {
    tolerate(() => {
      const text = localStorage.getItem(key);
      if (empty.some(([start, value]) => key.startsWith(start) && text === value))
        localStorage.removeItem(key);
    });
  }
}

/** A full or closed storage must not keep anybody from sending. */
function tolerate<Result>(use: () => Result): Result | undefined {
  try {
    return use();
  } catch {
    return undefined;
  }
}
