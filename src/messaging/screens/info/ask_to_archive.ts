/*
 * Builds the question that comes before archiving and resolves to the reader's answer; the
 * archiving itself is left to the caller.
 */
import { ask } from "../../../design/dialogs/ask";
import { t } from "../../../strings";
import type { ConversationRecord } from "../../graphql/records";

/** Nobody writes in it afterwards, and nothing that waits is sent. */
export function askToArchive(conversation: ConversationRecord): Promise<boolean> {
  const { isClosedToGroup, scheduledMessagesConnection } = conversation;
  const kind = isClosedToGroup ? "Announcement" : "Conversation";
  // Counts the scheduled messages that the conversation holds; a missing connection counts as 0.
  const count = scheduledMessagesConnection?.edges.length ?? 0;
  // False when the count is 0, and filter(Boolean) then drops it, so the message ends without a
  // stray space.
  const scheduled = count > 0 && t("messaging:conversationInfoDrawer.scheduledNotSent", { count });
  return ask({
    title: t(`messaging:conversationInfoDrawer.close${kind}`),
    message: [t(`messaging:conversationInfoDrawer.confirmClose${kind}`), scheduled].filter(Boolean).join(" "),
    ok: { i18nKey: "messaging:conversationInfoDrawer.confirmCloseLabel" },
    tone: "DANGER",
    testId: ":message-archive-confirm",
    isTracked: true,
  });
}
