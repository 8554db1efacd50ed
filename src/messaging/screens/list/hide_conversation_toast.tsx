/*
 * Shows a snackbar for six seconds once a conversation was hidden or archived. The shared store
 * says which one, and closing the snackbar clears that entry again.
 */
import { observer } from "mobx-react-lite";
import { useEffect } from "react";
import { Snackbar } from "../../../design/core/snackbar";
import { t } from "../../../strings";
import { conversations } from "../../conversations/conversations";

/** A conversation has left the list because somebody wanted it to. */
export const HideConversationToast = observer(function HideConversationToast() {
  const { lastHiddenConversation: hidden } = conversations;
  // Does nothing on mount: the clearing function is returned as the cleanup, so a notice left over
  // at unmounting doesn't show up the next time.
  useEffect(() => conversations.clearLastHiddenConversation, []);
  if (!hidden) return null;
  const { isClosedToGroup, isArchived } = hidden;
  const kind = isClosedToGroup ? "announcement" : "conversation";
  // The key gives another conversation, hidden meanwhile, a new snackbar with its own six seconds.
  return (
    <Snackbar
      key={hidden.id}
      open
      autoHideDuration={6000}
      anchorOrigin={{ vertical: "bottom", horizontal: "left" }}
      message={t(`messaging:hideConversationToast.${kind}${isArchived ? "Archived" : "Hidden"}`)}
      onClose={conversations.clearLastHiddenConversation}
      testId=":msg-hide-toast"
    />
  );
});
