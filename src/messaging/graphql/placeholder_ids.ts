// They stand for conversations that the service doesn't know yet, and never reach it.

export const DRAFT_CONVERSATION_ID = "conv.draft";
export const DRAFT_ANNOUNCEMENT_ID = "conv.draftAnnouncement";
/** Of the first private answer to somebody, whose id follows. */
export const REPLY_DRAFT_ID = "conv.reply";

export const DRAFT_IDS: readonly string[] = [DRAFT_CONVERSATION_ID, DRAFT_ANNOUNCEMENT_ID];
export const isDraftId = (id = ""): boolean => DRAFT_IDS.includes(id);
export const isReplyDraftId = (id = ""): boolean => id.startsWith(REPLY_DRAFT_ID);
export const isPlaceholderConversationId = (id?: string): boolean => isDraftId(id) || isReplyDraftId(id);
