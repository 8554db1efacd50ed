import { ask } from "../../../design/dialogs/ask";
import { t } from "../../../strings";

/** Nobody writes in it afterwards. */
export function askToArchive(isAnnouncement = false): Promise<boolean> {
  const kind = isAnnouncement ? "Announcement" : "Conversation";
  return ask({
    title: t(`messaging:conversationInfoDrawer.close${kind}`),
    message: t(`messaging:conversationInfoDrawer.confirmClose${kind}`),
    ok: { i18nKey: "messaging:conversationInfoDrawer.confirmCloseLabel" },
    tone: "DANGER",
    testId: ":message-archive-confirm",
    isTracked: true,
  });
}
