import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { queryPreservingHistory } from "../../core/routing/history";
import { MESSAGING_BASE_ROUTE } from "../../core/routing/routing_utils";
import { Snackbar } from "../../design/core/snackbar";
import { t } from "../../strings";
import { conversations } from "../conversations/conversations";

/** Somebody has taken the reader out of the open conversation. */
export const RemovedConversationToast = observer(function RemovedConversationToast({
  selectedConversationId,
}: {
  selectedConversationId?: string;
}) {
  const { lastRemovedConversation: removed, clearLastRemovedConversation } = conversations;
  const [told, setTold] = useState<typeof removed>();
  const isOpen = removed !== undefined && removed.id === selectedConversationId;
  useEffect(() => clearLastRemovedConversation, [clearLastRemovedConversation]);
  useEffect(() => {
    if (!isOpen) return;
    setTold(removed);
    // The way back must not lead there.
    queryPreservingHistory.replace(`/${MESSAGING_BASE_ROUTE}/`);
  }, [isOpen, removed]);
  if (!told) return null;
  return (
    <Snackbar
      key={told.id}
      open
      autoHideDuration={6000}
      anchorOrigin={{ vertical: "bottom", horizontal: "left" }}
      testId=":msg-remove-toast"
      message={
        told.isClosedToGroup
          ? t("messaging:removeConversationToast.announcementRemoved")
          : t("messaging:removeConversationToast.conversationRemoved")
      }
      onClose={() => {
        setTold(undefined);
        clearLastRemovedConversation();
      }}
    />
  );
});
