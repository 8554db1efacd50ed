// They stand for conversations that the service doesn't know yet, and never reach it.

export const DRAFT_CONVERSATION_ID = "conv.draft";
export const DRAFT_ANNOUNCEMENT_ID = "conv.draftAnnouncement";
/** A private answer to a message of another conversation. */
export const REPLY_DRAFT_ID = "conv.reply";

export const DRAFT_IDS: readonly string[] = [DRAFT_CONVERSATION_ID, DRAFT_ANNOUNCEMENT_ID];
export const PLACEHOLDER_CONVERSATION_IDS: readonly string[] = [...DRAFT_IDS, REPLY_DRAFT_ID];
