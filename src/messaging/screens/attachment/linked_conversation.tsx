/*
 * Shows the announcement message to which a private answer belongs, for an answer already sent and
 * for the one being written. LinkedConversationLink gets a stored link, while ReplyingToBanner
 * makes one of the same kind from the draft's replyTo. A flag chooses between the full quote, with
 * time and thumbnail, and a short line of words. The quote loads the attached post separately, so
 * it can show its words before the picture is there.
 */
import { observer } from "mobx-react-lite";
import { useEffect } from "react";
import { flagStore } from "../../../core/flags/flag_store";
import { useEventTracking } from "../../../core/tracking/tracking_context";
import { ButtonBase } from "../../../design/core/button_base";
import { IconButton } from "../../../design/core/icon_button";
import { joinClasses } from "../../../design/core/join_classes";
import { Announcement } from "../../../design/icons/announcement";
import { Close } from "../../../design/icons/close";
import { t, Trans } from "../../../strings";
import { messageItemOf } from "../../conversations/message_items";
import { quoteOf, toLinkedEdge } from "../../conversations/reply_link";
import { draftOf } from "../../drafts/draft";

import type { ConversationRecord, LinkedConversationEdge } from "../../graphql/records";
import { MessageTimestamp } from "../conversation/message_timestamp";
import { personRecipients } from "../recipients/recipients";
import { AttachmentThumbnail } from "./attachment_thumbnail";
import styles from "./linked_conversation.module.css";

interface LinkedConversationSnippetProps {
  link: LinkedConversationEdge;
  /**
   * With it the origin holds a button and the thumbnail can be clicked; without it both are only
   * shown.
   */
  onGo?: () => void;
  /**
   * With it a button to take the quote off stands at its end, even when there is no timestamp.
   */
  onRemove?: () => void;
}

/** The message of an announcement to which somebody answers in private. */
const LinkedConversationSnippet = observer(function LinkedConversationSnippet({
  link,
  onGo,
  onRemove,
}: LinkedConversationSnippetProps) {
  const {
    linkedConversationMessageId: messageId,
    linkedConversationMessageHasItem: hasItem,
    linkedConversationSnippet: snippet,
    linkedConversationTimestamp: timestamp,
  } = quoteOf(link);
  // A post can be loaded only by the id of its message. With no id or no item there is nothing to
  // load, and the snippet below comes from wordsOf, which always has something to say.
  const attached = hasItem && messageId ? messageItemOf({ id: messageId }) : undefined;
  // The void keeps the result of ensure from React, which would take what an effect returns for
  // its cleanup.
  useEffect(() => void attached?.ensure(), [attached]);
  // The comparison is strict because undefined means that the post is still loading: that shows
  // the thumbnail's skeleton, while null, or a failed load, shows the notice of a removed item.
  const isItemRemoved = attached?.value === null || Boolean(attached?.error);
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
      {attached && !isItemRemoved && (
        <AttachmentThumbnail
          item={attached.value}
          width={100}
          aria-label="Linked Conversation Message Attachment"
          instrument="clickLinkedConversationMessageItem"
          onClick={onGo}
        />
      )}
      {isItemRemoved && t("messaging:attachedItemRemoved")}
      <span className={styles.snippet} dir="auto">
        {attached ? snippet : wordsOf(link)}
      </span>
      {(timestamp || onRemove) && (
        <span className={styles.end}>
          {timestamp && <MessageTimestamp timestamp={timestamp} />}
          {onRemove && <RemoveButton onClick={onRemove} />}
        </span>
      )}
    </div>
  );
});

/** Every message has words or something attached, until it is removed. */
function wordsOf(link: LinkedConversationEdge): string {
  // The snippet "Hello" gives "Hello". Without a snippet an item gives the words for an
  // attachment, and with neither the message counts as removed.
  const { linkedConversationSnippet: snippet, linkedConversationMessageHasItem: hasItem } = quoteOf(link);
  if (snippet) return snippet;
  return hasItem
    ? t("messaging:linkedConversationMessageAttachment")
    : t("messaging:removeMessage.removedMessageText.fallback");
}

interface LinkedConversationLinkProps {
  link: LinkedConversationEdge;
  onGo: () => void;
}

/** Above a private answer: the message to which it belongs, and the way there. */
export const LinkedConversationLink = observer(function LinkedConversationLink({
  link,
  onGo,
}: LinkedConversationLinkProps) {
  const { trackEvent } = useEventTracking();
  // Both looks go through this, so the event is recorded whichever the flag chooses, and before
  // the caller leads away.
  const go = () => {
    trackEvent("goToLinkedConversation");
    onGo();
  };
  // No onRemove is passed, so the quote of a sent answer has no button to take it off.
  if (flagStore.isOn("announcement-reply-snippet-v2"))
    return <LinkedConversationSnippet link={link} onGo={go} />;
  return (
    <div className={styles.short}>
      {t("messaging:replyingTo")}
      <ButtonBase className={joinClasses(styles.line, styles.go)} onClick={go}>
        {wordsOf(link)}
      </ButtonBase>
    </div>
  );
});

/** What the next message here will answer, as long as nobody takes it off. */
export const ReplyingToBanner = observer(function ReplyingToBanner({
  conversation,
}: {
  conversation: ConversationRecord;
}) {
  // Asked for without a message id: this is the draft of a new message, not of an edit.
  const draft = draftOf(conversation.id);
  const { replyTo } = draft;
  // A replyTo with neither words nor an item is left out here, or wordsOf would present it as a
  // removed message.
  if (!replyTo || !(replyTo.snippet || replyTo.messageHasItem)) return null;
  // Only replyTo is written, and the check above then hides the banner.
  const remove = () => draft.write({ replyTo: undefined });
  if (flagStore.isOn("announcement-reply-snippet-v2")) {
    return <LinkedConversationSnippet link={toLinkedEdge(replyTo)!} onRemove={remove} />;
  }
  // Names the first recipient other than oneself. If there is none, the author of the conversation
  // is named, and without an author the name stays empty.
  const [other] = personRecipients(conversation, { withoutSelf: true });
  const userName = (other ?? conversation.author)?.displayName ?? "";
  return (
    <div className={styles.banner}>
      <div className={styles.short}>
        {t("messaging:replyingToUser", { userName })}
        <span className={styles.line}>{wordsOf(toLinkedEdge(replyTo)!)}</span>
      </div>
      <RemoveButton onClick={remove} />
    </div>
  );
});

/**
 * Shared by the quote and the short banner, so both have the same label and record the same
 * instrument.
 */
function RemoveButton({ onClick }: { onClick: () => void }) {
  return (
    <IconButton
      size="small"
      aria-label={t("messaging:removeLinkedConversation")}
      instrument="clickRemoveLinkedConversationAndSnippet"
      onClick={onClick}
    >
      <Close size={16} />
    </IconButton>
  );
}
