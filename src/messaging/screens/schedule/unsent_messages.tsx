/*
 * Renders nothing; its work is an effect that asks the service for scheduled messages that were
 * refused and offers the text of each in turn. A message is cancelled at the service once the
 * person has decided on it, and if a draft came of it, its conversation is opened. The messages
 * are handled one after the other, each waiting for the one before.
 */
import { observer } from "mobx-react-lite";
import { useEffect } from "react";
import { gqlDateToLocal } from "../../../core/utils/datetime_utils";
import { OneAtATime } from "../../../core/utils/one_at_a_time";
import { t } from "../../../strings";
import { conversations } from "../../conversations/conversations";
import { ask } from "../../graphql/ask";
import * as documents from "../../graphql/documents";
import type { UnsentMessage } from "../../graphql/records";
import { offerWords } from "../conversation/offer_words";

interface UnsentMessagesProps {
  goToConversation: (id: string) => void;
}

/** Tells people of what they had scheduled and couldn't be sent, and gives them their words back. */
export const UnsentMessages = observer(function UnsentMessages({ goToConversation }: UnsentMessagesProps) {
  // One that was due is no longer scheduled, whether it was sent or not.
  const scheduledCount = conversations.list.reduce(
    (count, { scheduledMessagesConnection }) => count + (scheduledMessagesConnection?.edges.length ?? 0),
    0,
  );
  // The sum isn't used inside; it is a dependency so that a change, say from 3 scheduled to 2,
  // asks the service again.
  useEffect(() => void telling.run(() => tellOfUnsent(goToConversation)), [goToConversation, scheduledCount]);
  return null;
});

/**
 * Belongs to the module, not to the component, so a new mount goes through the same runner.
 */
const telling = new OneAtATime();

async function tellOfUnsent(goToConversation: (id: string) => void): Promise<void> {
  try {
    const { messages } = await ask(documents.unsentMessages);
    for (const message of messages) {
      const { id, content = "", item } = message.scheduledMessage;
      const { isClosedToGroup } = message;
      const { isDecided, draftId } = await offerWords({
        title: t("messaging:unsentMessage.title"),
        reason: reasonOf(message),
        text: content,
        itemId: item?.id,
        isClosedToGroup,
      });
      // Ends the whole round, not just this message: nothing is cancelled, so this one and those
      // behind it can be offered again.
      if (!isDecided) return;
      // If this fails, the catch ends the round, and the conversation isn't opened even when there
      // is a draft.
      await ask(documents.cancelScheduledMessage, { scheduledMessageId: id });
      if (draftId) goToConversation(draftId);
    }
  } catch {
    // They wait at the service for the next time.
  }
}

const REASONS = {
  ARCHIVED: "messaging:unsentMessage.archived",
  NOT_ALLOWED: "messaging:unsentMessage.notAllowed",
  DELETED: "messaging:unsentMessage.deleted",
} as const;

function reasonOf({ scheduledMessage, recipients, refusal }: UnsentMessage): string {
  const date = gqlDateToLocal(scheduledMessage.scheduledTime);
  return t(REASONS[refusal], { recipientList: [...recipients], date });
}
