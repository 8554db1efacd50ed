/*
 * Shows a bar in a conversation that has scheduled messages, and opens the dialog that lists them.
 * The outer component decides whether there is anything to show, the inner one remembers whether
 * the dialog is open. They are separate so that this memory ends together with the bar.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { ButtonBase } from "../../../design/core/button_base";
import { TimeClock } from "../../../design/icons/time_clock";
import { useIsWidescreen } from "../../../design/theme/use_is_widescreen";
import { t } from "../../../strings";
import type { Conversation } from "../../conversations/conversation";
import { scheduledText } from "../list/conversation_list_item_content";
import styles from "./scheduled_messages.module.css";
import { ScheduledMessagesDialog } from "./scheduled_messages_dialog";

/** Says that something will be sent later, and shows it. */
export const ScheduledMessagesBanner = observer(function ScheduledMessagesBanner({
  conversation,
}: {
  conversation: Conversation;
}) {
  // With the last of them the dialog goes, too, and the next one doesn't open it again.
  return conversation.scheduledMessagesConnection?.edges.length ? (
    <Banner key={conversation.id} conversation={conversation} />
  ) : null;
});

const Banner = observer(function Banner({ conversation }: { conversation: Conversation }) {
  // Belongs to one conversation: the key given above makes a fresh Banner, with its dialog closed,
  // when the reader moves to another conversation.
  const [isOpen, setOpen] = useState(false);
  const isWidescreen = useIsWidescreen();
  // The assertion holds because the outer component renders this one only when the connection has
  // at least one edge.
  const { edges, pageInfo } = conversation.scheduledMessagesConnection!;
  // The tracked count covers the messages loaded so far; hasMore tells whether the service has
  // further pages.
  return (
    <>
      <ButtonBase
        className={styles.banner}
        instrument="viewScheduledMessages"
        eventProperties={{ count: edges.length, hasMore: pageInfo?.hasNextPage }}
        testId=":view-scheduled-message-btn"
        onClick={() => setOpen(true)}
      >
        <TimeClock size={20} />
        {scheduledText(conversation, isWidescreen ? "Banner" : "BannerShort")}
        <span className={styles.view} data-testid=":msg-schedule-msg-view">
          {t("messaging:scheduledMessages.view.view")}
        </span>
      </ButtonBase>
      {isOpen && <ScheduledMessagesDialog conversation={conversation} onClose={() => setOpen(false)} />}
    </>
  );
});
