/*
 * Renders a button that closes a conversation or opens it again, or a sentence in its place when
 * the conversation was archived together with its class. What appears follows from a flag, the
 * permissions on the conversation and its isArchived value. Closing goes through a confirmation
 * first, reopening does not. The change itself is left to setArchived from the parent, and no
 * state is kept here.
 */
import { observer } from "mobx-react-lite";
import { flagStore } from "../../../core/flags/flag_store";
import { recordEvent } from "../../../core/tracking/analytics";
import { Button } from "../../../design/core/button";
import { ask } from "../../../design/dialogs/ask";
import { Archive } from "../../../design/icons/archive";
import { t } from "../../../strings";
import type { Conversation } from "../../conversations/conversation";
import styles from "./conversation_info_drawer.module.css";

interface ArchiveSectionProps {
  conversation: Conversation;
  setArchived: (isArchived: boolean) => Promise<void>;
}

/** Archives a conversation, or brings it back. */
export const ArchiveSection = observer(function ArchiveSection({
  conversation,
  setArchived,
}: ArchiveSectionProps) {
  const { isClosedToGroup, isArchived, permissions, esRoutingEntityName } = conversation;
  if (!flagStore.isOn("allow-manual-closing-of-conversations")) return null;
  // This stands before the permission check, so the sentence also reaches people who may not turn
  // off replies, and nobody who reads it gets a button.
  if (permissions?.canViewArchivedFreeClassWarning) {
    // It was archived with that class, and comes back with it.
    const values = { className: esRoutingEntityName ?? "" };
    return (
      <div className={styles.archive}>
        {t("messaging:conversationInfoDrawer.freeClassArchivedMessage", values)}
      </div>
    );
  }
  // Permissions that are absent count as a refusal.
  if (!permissions?.canTurnOffReplies) return null;
  // The word becomes part of the instrument name and of the translation key: "reopen" with an
  // announcement gives "reopenAnnouncement". Changing it means changing those keys too.
  const deed = isArchived ? "reopen" : "close";
  const change = async () => {
    // A refusal returns before the event is recorded, so a cancelled closing leaves no trace in
    // the analytics.
    if (!isArchived && !(await askToArchive(conversation))) return;
    const messageType = isClosedToGroup ? "announcement" : "conversation";
    recordEvent({ eventType: isArchived ? "unarchiveConversation" : "archiveConversation", messageType });
    // isArchived is the value from the render whose button was pressed, so the change matches the
    // recorded event even if the record moved on during the question.
    await setArchived(!isArchived);
  };
  return (
    <div className={styles.archive}>
      <Button
        variant="contained"
        color={isArchived ? "primary" : "error"}
        startIcon={<Archive size={20} />}
        instrument={`${deed}Conversation`}
        testId={isArchived ? ":message-unarchive-button" : ":message-archive-button"}
        onClick={() => void change()}
      >
        {t(`messaging:conversationInfoDrawer.${deed}${kindOf(conversation)}`)}
      </Button>
    </div>
  );
});

const kindOf = ({ isClosedToGroup }: Conversation) => (isClosedToGroup ? "Announcement" : "Conversation");

/** Nobody writes in it afterwards, and nothing that waits is sent. */
function askToArchive(conversation: Conversation): Promise<boolean> {
  const kind = kindOf(conversation);
  // An absent connection counts as none. With 0 the second sentence is false and the filter drops
  // it; with 2 it follows the first after a space.
  const count = conversation.scheduledMessagesConnection?.edges.length ?? 0;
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
