/*
 * Lets the reader choose between announcement and group chat and sends the choice once it is
 * confirmed. The choice lives in the dialog as the string "true" or "false", matching the radio
 * values, and becomes a boolean again on sending. While it equals the present type there is no
 * notice and the confirm button is disabled.
 */
import { useState } from "react";
import { ModalHeader } from "../../../console/elements/modal_header";
import { withSpinner } from "../../../design/dialogs/ask";
import { useEventTracking, withScreenTracking } from "../../../core/tracking/tracking_context";
import { Alert } from "../../../design/core/alert";
import { Button } from "../../../design/core/button";
import { CloseButton } from "../../../design/core/close_button";
import { DialogActions, DialogContent } from "../../../design/core/dialog";
import { Radio, RadioGroup } from "../../../design/core/radio";
import type { OpenDialog } from "../../../design/dialogs/open_dialog";
import { t } from "../../../strings";
import type { Conversation } from "../../conversations/conversation";
import { updateConversationIsClosedToGroup } from "../../conversations/conversation_settings";
import styles from "./info_drawer.module.css";

interface TypeDialogProps {
  dialog: OpenDialog;
  conversation: Conversation;
}

/** Makes an announcement of a conversation, or the other way round. */
function TypeDialog({ dialog, conversation }: TypeDialogProps) {
  // Comparing with true turns an undefined isClosedToGroup into "false", so one of the two radios
  // is always marked.
  const current = String(conversation.isClosedToGroup === true);
  const [chosen, choose] = useState(current);
  const { trackEvent } = useEventTracking();
  const confirm = () => {
    // The dialog closes before the update is sent. The spinner then stands for the wait, and the
    // choice can't be changed or confirmed again meanwhile.
    dialog.close();
    void withSpinner(
      { i18nKey: "messaging:updatingConversation" },
      updateConversationIsClosedToGroup(conversation.id, chosen === "true"),
    );
  };
  // A plain function called while rendering, and not a component, so both radios share one layout
  // without state or hooks of their own.
  const option = (value: string, title: string, description: string, testId: string) => (
    <Radio
      value={value}
      label={
        <span data-testid={testId}>
          <b>{title}</b>
          <span className={styles.small}>
            <br />
            {description}
          </span>
        </span>
      }
    />
  );
  // The cross dismisses the dialog and sends nothing, even if another type has been picked. The
  // notice differs by direction: it informs about going to an announcement and warns about going
  // to a group chat.
  return (
    <>
      <ModalHeader title={t("messaging:conversationInfoDrawer.editConversationType")}>
        <CloseButton instrument="clickCloseButton" onClick={() => dialog.dismiss()} />
      </ModalHeader>
      <DialogContent className={styles.options}>
        <RadioGroup
          value={chosen}
          aria-label={t("messaging:conversationType")}
          onChange={(value) => {
            // Tracks every switch between the radios, confirmed or not, and sends the value as a
            // string.
            trackEvent("setConversationResponseType", { isClosedConversation: value });
            choose(value);
          }}
        >
          {option(
            "true",
            t("messaging:announcement"),
            t("messaging:announcementDescriptionMultiOwner"),
            ":announcement-type-label",
          )}
          {option(
            "false",
            t("messaging:groupChat"),
            t("messaging:groupChatDescription"),
            ":conversation-type-label",
          )}
        </RadioGroup>
        {chosen !== current && (
          <Alert
            icon={false}
            severity={chosen === "true" ? "info" : "warning"}
            testId=":msg-type-change-alert"
          >
            {chosen === "true"
              ? t("messaging:conversationInfoDrawer.editToAnnouncementDisclaimerMultiOwner")
              : t("messaging:conversationInfoDrawer.editToGroupChatDisclaimer")}
          </Alert>
        )}
      </DialogContent>
      <DialogActions>
        <Button
          variant="contained"
          disabled={chosen === current}
          instrument="clickSubmitConversationTypeChange"
          testId=":change-conversation-type-btn"
          onClick={confirm}
        >
          {t("messaging:confirm")}
        </Button>
      </DialogActions>
    </>
  );
}

/**
 * The wrapped dialog is the default export, so whoever opens it gets the screen tracking along
 * with it.
 */
export default withScreenTracking("conversationTypeDialog")(TypeDialog);
