/*
 * Renders the closing part of the conversation details from plain properties: a sentence about an
 * archived class, a button to reopen, or a button to close. It reads no conversation record; the
 * flag is the one thing it looks up itself. Presses go straight to the two callbacks, with no
 * question and no tracking call of its own beyond the button's instrument name.
 */
import { observer } from "mobx-react-lite";
import { flagStore } from "../../../core/flags/flag_store";
import { Button } from "../../../design/core/button";
import { Archive } from "../../../design/icons/archive";
import { t } from "../../../strings";

import styles from "./conversation_info_drawer.module.css";

interface ConversationCloseSectionProps {
  /**
   * Governs reopening as well as closing. Left out, it counts as false.
   */
  canCloseConversation?: boolean;
  /**
   * Changes the words on the buttons and nothing else.
   */
  isAnnouncement?: boolean;
  /**
   * Decides which of the two buttons appears, so the parent has to pass the new value after a
   * change for the button to turn.
   */
  isConversationClosed?: boolean;
  /** The conversation was archived with its class, and comes back with it. */
  canViewArchivedFreeClassWarning?: boolean;
  /** The name of that class. */
  conversationRoutingName?: string | null;
  /**
   * Called on the press itself; a confirmation, if wanted, belongs in this callback.
   */
  onCloseConversation: () => void;
  onReopenConversation: () => void;
}

/** Archives a conversation, or brings it back. */
export const ConversationCloseSection = observer(function ConversationCloseSection({
  canCloseConversation = false,
  isAnnouncement = false,
  isConversationClosed = false,
  canViewArchivedFreeClassWarning = false,
  conversationRoutingName,
  onCloseConversation,
  onReopenConversation,
}: ConversationCloseSectionProps) {
  if (!flagStore.isOn("allow-manual-closing-of-conversations")) return null;
  // Either value is enough to show something, because the sentence needs no right to close.
  if (!canCloseConversation && !canViewArchivedFreeClassWarning) return null;
  // The sentence is tested first: with both values true there is no button.
  return (
    <div className={styles.archive}>
      {canViewArchivedFreeClassWarning ? (
        t("messaging:conversationInfoDrawer.freeClassArchivedMessage", {
          className: conversationRoutingName ?? "",
        })
      ) : isConversationClosed ? (
        <Button
          variant="contained"
          color="primary"
          startIcon={<Archive size={20} />}
          instrument="reopenConversation"
          testId=":message-unarchive-button"
          onClick={onReopenConversation}
        >
          {isAnnouncement
            ? t("messaging:conversationInfoDrawer.reopenAnnouncement")
            : t("messaging:conversationInfoDrawer.reopenConversation")}
        </Button>
      ) : (
        <Button
          variant="contained"
          color="error"
          startIcon={<Archive size={20} />}
          instrument="closeConversation"
          testId=":message-archive-button"
          onClick={onCloseConversation}
        >
          {isAnnouncement
            ? t("messaging:conversationInfoDrawer.closeAnnouncement")
            : t("messaging:conversationInfoDrawer.closeConversation")}
        </Button>
      )}
    </div>
  );
});
