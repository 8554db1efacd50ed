import { observer } from "mobx-react-lite";
import { useEffect } from "react";
import { gqlDateToLocal } from "../../../core/utils/datetime_utils";
import { choose } from "../../../design/dialogs/ask";
import { t } from "../../../strings";
import { conversationTypeOf, draftIdForConversationType } from "../../conversations/conversation_utils";
import { conversations } from "../../conversations/conversations";
import { draftOf } from "../../drafts/draft";
import { ask } from "../../graphql/ask";
import * as documents from "../../graphql/documents";
import type { UnsentMessage } from "../../graphql/records";
import styles from "./scheduled_messages.module.css";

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
  useEffect(() => void tellOfUnsent(goToConversation), [goToConversation, scheduledCount]);
  return null;
});

let isTelling = false;

async function tellOfUnsent(goToConversation: (id: string) => void): Promise<void> {
  if (isTelling) return;
  isTelling = true;
  try {
    const { messages } = await ask(documents.unsentMessages);
    for (const message of messages) {
      const answer = await tellWhy(message);
      // They are told again the next time.
      if (!answer) return;
      const { id, content, item } = message.scheduledMessage;
      const draftId = draftIdForConversationType(conversationTypeOf(message.isClosedToGroup));
      if (answer === "write") draftOf(draftId).add({ text: content ?? "", itemId: item?.id });
      await ask(documents.cancelScheduledMessage, { scheduledMessageId: id });
      if (answer === "write") goToConversation(draftId);
    }
  } catch {
    // They wait at the service.
  } finally {
    isTelling = false;
  }
}

function tellWhy({ scheduledMessage, recipients, isArchived }: UnsentMessage) {
  const { content, scheduledTime } = scheduledMessage;
  const values = { recipientList: [...recipients], date: gqlDateToLocal(scheduledTime) };
  return choose(
    {
      title: { i18nKey: "messaging:unsentMessage.title" },
      message: (
        <>
          {isArchived
            ? t("messaging:unsentMessage.archived", values)
            : t("messaging:unsentMessage.notAllowed", values)}
          <span className={styles.unsent} dir="auto">
            {content}
          </span>
        </>
      ),
      isTracked: true,
      closesOnBackdrop: false,
    },
    {
      delete: { text: t("common:delete"), tone: "DANGER", testId: ":msg-unsent-delete" },
      write: { text: t("messaging:unsentMessage.write"), tone: "NEUTRAL", testId: ":msg-unsent-write" },
    },
  );
}
