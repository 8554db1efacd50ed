import type { Role } from "../../core/records/account";
import { noteSeenHint } from "../seen_hints";
import { conversations } from "./conversations";
import { WELCOME_MESSAGE_NUX_KEY } from "./unread_count";
import { buildWelcomeConversation, WELCOME_CONVERSATION_ID, WELCOME_MESSAGE_ID } from "./welcome_message";

/** Puts it into the list, which shows it among all messages as soon as its place there is loaded. */
export function insertWelcomeMessage(isRead: boolean, role?: Role, accountSeconds?: number): void {
  const { person } = conversations;
  if (!person) return;
  const record = buildWelcomeConversation(role, person, isRead, accountSeconds);
  conversations.welcome = conversations.take(record);
}

/** Somebody has it in sight: it will not come unread again. */
export async function updateWelcomeMessageReadStatus(): Promise<void> {
  const welcome = conversations.of(WELCOME_CONVERSATION_ID);
  welcome.readStatus = { lastSeenMessageId: WELCOME_MESSAGE_ID, unreadCount: 0 };
  await noteSeenHint(WELCOME_MESSAGE_NUX_KEY, "/api/person/add_seen_welcome_message_nux");
}
