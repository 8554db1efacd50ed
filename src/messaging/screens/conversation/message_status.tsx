/*
 * Picks the one line shown below a message. The checks run in a fixed order and the first that
 * fits wins: a request under way, a failed request, an unsent message with an idle request,
 * another error, and at last how many have seen it. Failures are drawn as alerts, and the count of
 * readers opens the message info.
 */
import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { accountStore } from "../../../core/account/account_store";
import type { RequestState } from "../../../core/store/request_state";
import { CircularProgress } from "../../../design/core/circular_progress";
import { ButtonBase } from "../../../design/core/button_base";
import { joinClasses } from "../../../design/core/join_classes";
import { Check } from "../../../design/icons/check";
import { ErrorFilled } from "../../../design/icons/error_filled";
import { Show } from "../../../design/icons/show";
import { t } from "../../../strings";
import { getSeenByEdges } from "../../conversations/conversation_utils";
import type { ConversationRecord, Message } from "../../graphql/records";
import { useConversationContext } from "./conversation_context";
import styles from "./message_status.module.css";

interface MessageStatusProps {
  conversation: ConversationRecord;
  message: Message;
  /** Of a message or an edit that is on its way. */
  requestState?: RequestState;
  /** What else went wrong with it. */
  error?: ReactNode;
  /**
   * Affects only the styling of the line, not which status is chosen.
   */
  isOwn: boolean;
}

/** Below a message: who has seen it, or what became of it. */
export const MessageStatus = observer(function MessageStatus(props: MessageStatusProps) {
  const { conversation, message, requestState, error, isOwn } = props;
  const { showMessageInfo } = useConversationContext();
  // Only failures get the alert role, so screen readers announce them at once, while sending and
  // seen lines stay quiet.
  const line = (icon: ReactNode, words: ReactNode, hasFailed = false) => (
    <span
      role={hasFailed ? "alert" : undefined}
      className={joinClasses(styles.status, !isOwn && styles.fromOthers, hasFailed && styles.failed)}
    >
      {words}
      {icon}
    </span>
  );
  // Stands before the check for an error, so a retry under way shows as sending even if the last
  // error is still set.
  if (requestState?.isLoading)
    return line(<CircularProgress size={15} aria-hidden />, t("messaging:sending"));
  if (requestState?.error) {
    const { retry } = requestState;
    // A button needs both: an error that suggests a retry and a function to do it. If either is
    // missing, the plain words appear.
    if (requestState.error.suggestedAction !== "retry" || !retry) {
      return line(<ErrorFilled size={15} />, t("messaging:failedNoRetry"), true);
    }
    const button = (
      <ButtonBase className={styles.button} testId=":retry-pending-state-btn" onClick={() => void retry()}>
        {t("messaging:failed")}
      </ButtonBase>
    );
    return line(<ErrorFilled size={15} />, button, true);
  }
  // Its words are being changed before it is sent.
  if (requestState && !message.id.startsWith("msg")) return null;
  // Gets here without a request, or with an idle one on a message that is already sent.
  if (error) return line(<ErrorFilled size={15} />, error, true);
  // With 0 readers the line says sent; with 3 it becomes a button that passes 3 to the text and
  // opens the info.
  const count = getSeenByEdges(conversation, message, accountStore.authUser?.person_id).length;
  if (!count) return line(<Check size={15} />, t("messaging:sent"));
  const button = (
    <ButtonBase
      className={styles.button}
      instrument="openedMessageInfo"
      eventProperties={{ source: "seenBy" }}
      onClick={() => showMessageInfo(message.id)}
    >
      {t("messaging:seenByPeople", { count })}
    </ButtonBase>
  );
  return line(<Show size={15} />, button);
});
