import { useEffect } from "react";
import { accountStore } from "../../core/account/account_store";
import { useDocumentTitle } from "../../core/routing/document_title";
import { t } from "../../strings";
import { conversations } from "../conversations/conversations";
import {
  countUnread,
  hasWelcomeMessage,
  unreadMessages,
  WELCOME_MESSAGE_NUX_KEY,
} from "../conversations/unread_count";
import { insertWelcomeMessage } from "../conversations/welcome";

/** Greets those who are new here. Tells whether the greeting is still to come. For an `observer`. */
export function useWelcome(): boolean {
  const { authUser, currentRole } = accountStore;
  const hasSeen = authUser?.seen_feature_nux?.includes(WELCOME_MESSAGE_NUX_KEY) === true;
  const isDue = hasWelcomeMessage() && conversations.person !== undefined && !conversations.welcome;
  useEffect(() => {
    if (isDue) insertWelcomeMessage(hasSeen, currentRole, authUser?.create_date);
  }, [isDue, hasSeen, currentRole, authUser]);
  return isDue;
}

/** "(3) Messages" in the browser's tab. For an `observer`. */
export function useUnreadTitle(): void {
  useEffect(() => unreadMessages.watch(), []);
  const count = countUnread();
  useDocumentTitle(`${count > 0 ? `(${count}) ` : ""}${t("messaging:messages")}`);
}
