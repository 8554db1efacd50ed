/*
 * Draws one message as a still card: its post, its words with links that can't be followed, and a
 * footer with the time and whatever the caller adds. A notice takes the place of the words if the
 * message was removed or its author is blocked.
 */
import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { joinClasses } from "../../../design/core/join_classes";
import { Linkify } from "../../../design/text/linkify";
import { accountStore } from "../../../core/account/account_store";
import { t } from "../../../strings";
import type { DateTime, Message } from "../../graphql/records";
import { AttachmentThumbnail } from "../attachment/attachment_thumbnail";
import styles from "./message_bubble.module.css";
import { MessageTimestamp } from "./message_timestamp";
import { isMessageVisible } from "./shown_blocked_messages";

interface PlainMessageProps {
  message: Message;
  /** Since when it says so. */
  timestamp: DateTime;
  className?: string;
  children?: ReactNode;
}

/** What a message says, or said once, with nothing to do. */
export const PlainMessage = observer(function PlainMessage(props: PlainMessageProps) {
  const { message, timestamp, className, children } = props;
  const { content, item } = message;
  // Decides about the post and the words, but the removal is asked about first: a removed message
  // of a blocked person still says who removed it. Revealing a message draws the card again.
  const isVisible = isMessageVisible(message);
  return (
    <div className={styles.card}>
      {isVisible && item && <AttachmentThumbnail item={item} width={200} />}
      <div className={joinClasses(styles.text, className)} dir="auto">
        {message.isRemoved ? (
          removalOf(message)
        ) : isVisible ? (
          <Linkify areLinksActive={false}>{content}</Linkify>
        ) : (
          t("messaging:userBlocked")
        )}
      </div>
      <div className={styles.footer}>
        <MessageTimestamp timestamp={timestamp} />
        {children}
      </div>
    </div>
  );
});

/** In place of the words of a removed message: who has taken them away. */
export function removalOf({ removedBy }: Message): string {
  const texts = "messaging:removeMessage.removedMessageText";
  // Compared before the name is looked at, or the reader's own removal would be told with their
  // name like anybody else's. Without a name the fallback says only that it is gone.
  if (removedBy?.id === accountStore.authUser?.person_id) return t(`${texts}.currentUser`);
  return removedBy?.displayName
    ? t(`${texts}.by`, { remover: removedBy.displayName })
    : t(`${texts}.fallback`);
}
