import { observer } from "mobx-react-lite";
import { useEffect } from "react";
import { ButtonBase } from "../../../design/core/button_base";
import { IconButton } from "../../../design/core/icon_button";
import { Announcement } from "../../../design/icons/announcement";
import { Close } from "../../../design/icons/close";
import { t, Trans } from "../../../strings";
import { messageItemOf } from "../../conversations/message_items";
import { toLinkedEdge } from "../../conversations/reply_link";
import { draftOf } from "../../drafts/draft";
import type { LinkedConversationEdge } from "../../graphql/records";
import { MessageTimestamp } from "../conversation/message_timestamp";
import { AttachmentThumbnail } from "./attachment_thumbnail";
import styles from "./linked_conversation.module.css";

interface LinkedConversationSnippetProps {
  link: LinkedConversationEdge;
  onGo?: () => void;
  onRemove?: () => void;
}

/** The message of an announcement to which somebody answers in private. */
export const LinkedConversationSnippet = observer(function LinkedConversationSnippet({
  link,
  onGo,
  onRemove,
}: LinkedConversationSnippetProps) {
  const {
    linkedConversationMessageId: messageId,
    linkedConversationMessageHasItem: hasItem,
    linkedConversationSnippet: snippet,
    linkedConversationTimestamp: timestamp,
  } = link;
  const attached = hasItem && messageId ? messageItemOf({ id: messageId }) : undefined;
  useEffect(() => void attached?.load(), [attached]);
  const isRemoved = attached?.value === null;
  return (
    <div className={styles.quote} data-testid=":linked-conversation-container">
      <span className={styles.origin}>
        <Announcement size={20} />
        {onGo ? (
          <span>
            <Trans
              i18nKey="messaging:linkedConversation.originallySentInAnnouncementLink"
              components={[
                <span key="words" />,
                <ButtonBase
                  key="go"
                  className={styles.go}
                  testId=":go-to-linked-conversation"
                  onClick={onGo}
                />,
              ]}
            />
          </span>
        ) : (
          t("messaging:linkedConversation.originallySentInAnnouncement")
        )}
      </span>
      {attached && !isRemoved && (
        <AttachmentThumbnail
          item={attached.value}
          width={100}
          aria-label="Linked Conversation Message Attachment"
          instrument="clickLinkedConversationMessageItem"
          onClick={onGo}
        />
      )}
      {isRemoved && t("messaging:attachedItemRemoved")}
      <span className={styles.snippet} dir="auto">
        {snippet}
      </span>
      {(timestamp || onRemove) && (
        <span className={styles.end}>
          {timestamp && <MessageTimestamp timestamp={timestamp} />}
          {onRemove && (
            <IconButton
              size="small"
              aria-label={t("messaging:removeLinkedConversation")}
              instrument="clickRemoveLinkedConversationAndSnippet"
              onClick={onRemove}
            >
              <Close size={16} />
            </IconButton>
          )}
        </span>
      )}
    </div>
  );
});

/** What the next message here will answer, as long as nobody takes it off. */
export const ReplyingToBanner = observer(function ReplyingToBanner({
  conversationId,
}: {
  conversationId: string;
}) {
  const draft = draftOf(conversationId);
  const { replyTo } = draft;
  if (!replyTo || !(replyTo.snippet || replyTo.messageHasItem)) return null;
  return (
    <LinkedConversationSnippet
      link={toLinkedEdge(replyTo)!}
      onRemove={() => draft.write({ replyTo: undefined })}
    />
  );
});
