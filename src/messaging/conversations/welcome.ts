import { runInAction } from "mobx";
import { accountStore } from "../../core/account/account_store";
import { postAsUser } from "../../core/api/request_as_user";
import type { Role } from "../../core/records/account";
import { conversations } from "./conversations";
import { WELCOME_MESSAGE_NUX_KEY } from "./unread_count";
import { buildWelcomeConversation, WELCOME_CONVERSATION_ID, WELCOME_MESSAGE_ID } from "./welcome_message";

/** Puts it into the list, which shows it among all messages as soon as its place there is loaded. */
export function insertWelcomeMessage(isRead: boolean, role?: Role, accountSeconds?: number): void {
  const { person } = conversations;
  if (!person) return;
  const record = buildWelcomeConversation(role, person, isRead, accountSeconds);
  runInAction(() => (conversations.welcome = conversations.take(record)));
}

/** Somebody has it in sight: it will not come unread again. */
export async function updateWelcomeMessageReadStatus(): Promise<void> {
  const { authUser } = accountStore;
  const seen = authUser?.seen_feature_nux ?? [];
  const welcome = conversations.of(WELCOME_CONVERSATION_ID);
  runInAction(() => (welcome.readStatus = { lastSeenMessageId: WELCOME_MESSAGE_ID, unreadCount: 0 }));
  if (!authUser || seen.includes(WELCOME_MESSAGE_NUX_KEY)) return;
  const seen_feature_nux = [...seen, WELCOME_MESSAGE_NUX_KEY];
  runInAction(() => (accountStore.authUser = { ...authUser, seen_feature_nux }));
  const params = { seen_feature: WELCOME_MESSAGE_NUX_KEY };
  // At worst it comes once more.
  await postAsUser("/api/person/add_seen_welcome_message_nux", params).catch(() => {});
}
