/*
 * Shows two notices with a single button, about limits on who may start or answer conversations.
 * Both wait for tell and return nothing to the caller. The one for those who may only reply
 * depends on the signed-in user, and the one about announcements is the same for everybody.
 */
import { accountStore } from "../../core/account/account_store";
import { isOrgMember } from "../../core/account/roles";
import { tell } from "../../design/dialogs/ask";
import { t } from "../../strings";

/** To those who may only answer. */
export async function tellOnlyReplies(): Promise<void> {
  const { authUser } = accountStore;
  // The reason depends on the account, so without a signed-in user nothing is shown and the
  // promise resolves at once.
  if (!authUser) return;
  const reason = isOrgMember(authUser)
    ? t("messaging:canOnlyReplyToMessagesAlert.cannotInitiateConversationsPaidClass")
    : t("messaging:canOnlyReplyToMessagesAlert.cannotInitiateConversationsFreeClass");
  // The message is a finished string, because it joins two translations with a blank line between
  // them; the other texts are passed as keys.
  await tell({
    title: { i18nKey: "messaging:canOnlyReplyToMessagesAlert.title" },
    message: `${reason}\n\n${t("messaging:canOnlyReplyToMessagesAlert.canReplyToMessages")}`,
    ok: { i18nKey: "messaging:canOnlyReplyToMessagesAlert.accept" },
    testId: ":can-only-reply-to-messages-accept-btn",
    isTracked: true,
  });
}

/** To those whom nobody may answer. */
export async function tellOnlyAnnouncements(): Promise<void> {
  await tell({
    title: { i18nKey: "messaging:canOnlySendAnnouncementsAlert.title" },
    message: { i18nKey: "messaging:canOnlySendAnnouncementsAlert.cannotInitiateConversations" },
    ok: { i18nKey: "messaging:canOnlySendAnnouncementsAlert.accept" },
    testId: ":can-only-send-announcement-accept-btn",
    isTracked: true,
  });
}
