/*
 * Reacts when the conversation store reports that the reader was removed from a conversation. Two
 * effects start from the same removed conversation: one leaves its page and shows a toast if it
 * was open, the other collects unsent words and offers them in a new place, whether it was open or
 * not. The toast works from its own copy of the conversation, and the store's record is cleared
 * when the toast closes or the component goes.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { queryPreservingHistory } from "../../core/routing/history";
import { MESSAGING_BASE_ROUTE } from "../../core/routing/routing_utils";
import { Snackbar } from "../../design/core/snackbar";
import { t } from "../../strings";
import type { Conversation } from "../conversations/conversation";
import { conversations } from "../conversations/conversations";
import { takeEditBack } from "../conversations/sending";
import { draftOf } from "../drafts/draft";
import { offerWords } from "./conversation/offer_words";

interface RemovedConversationToastProps {
  selectedConversationId?: string;
  goToConversation: (id: string) => void;
}

/** Somebody has taken the reader out of a conversation: the open one is left, and what they were writing is given back. */
export const RemovedConversationToast = observer(function RemovedConversationToast({
  selectedConversationId,
  goToConversation,
}: RemovedConversationToastProps) {
  const { lastRemovedConversation: removed, clearLastRemovedConversation } = conversations;
  // Kept apart from the store's value because leaving the page changes the selected id, which
  // makes isOpen false at once; the toast has to outlast that.
  const [told, setTold] = useState<typeof removed>();
  const isOpen = removed?.isRemoved === true && removed.id === selectedConversationId;
  // The function is returned, not called: it is the cleanup, and so runs when the component
  // unmounts.
  useEffect(() => clearLastRemovedConversation, [clearLastRemovedConversation]);
  useEffect(() => {
    if (!isOpen) return;
    setTold(removed);
    // The way back must not lead there.
    queryPreservingHistory.replace(`/${MESSAGING_BASE_ROUTE}/`);
  }, [isOpen, removed]);
  // goToConversation is a dependency, so callers need to pass a stable function; a new one would
  // offer the words again while the removed conversation is still recorded.
  useEffect(() => {
    if (removed) void giveWordsBack(removed).then((draftId) => draftId && goToConversation(draftId));
  }, [removed, goToConversation]);
  if (!told) return null;
  return (
    <Snackbar
      key={told.id}
      open
      autoHideDuration={6000}
      anchorOrigin={{ vertical: "bottom", horizontal: "left" }}
      testId=":msg-remove-toast"
      message={removalOf(told)}
      onClose={() => {
        setTold(undefined);
        clearLastRemovedConversation();
      }}
    />
  );
});

function removalOf({ isClosedToGroup }: Conversation): string {
  return isClosedToGroup
    ? t("messaging:removeConversationToast.announcementRemoved")
    : t("messaging:removeConversationToast.conversationRemoved");
}

/** Those that had not arrived, and those that were still being written. */
async function giveWordsBack(conversation: Conversation): Promise<string | undefined> {
  takeEditBack(conversation.id);
  const { id, pendingMessages, isClosedToGroup, removePending } = conversation;
  const draft = draftOf(id);
  // Unsent messages come before the draft, and empty texts drop out below: pending "A" and "B"
  // with the draft "C" become three lines, A, B and C.
  const texts = [...pendingMessages.map(({ message }) => message.content), draft.text];
  // One attachment goes along: the draft's own if it has one, otherwise that of the first pending
  // message that has any.
  const itemId = draft.itemId ?? pendingMessages.find(({ message }) => message.item)?.message.item?.id;
  const text = texts.filter(Boolean).join("\n");
  if (!text && !itemId) return undefined;
  const { isDecided, draftId } = await offerWords({
    title: removalOf(conversation),
    reason: t("messaging:keptWords"),
    text,
    itemId,
    isClosedToGroup,
  });
  // Pending messages and draft are removed only after a decision; until then they stay where they
  // were, so nothing is lost by leaving the question open.
  if (!isDecided) return undefined;
  pendingMessages.forEach(removePending);
  draft.clear();
  return draftId;
}
