import type { ReactNode } from "react";
import { joinClasses } from "../../../design/core/palette";
import { Linkify } from "../../../design/text/linkify";
import type { Message } from "../../graphql/records";
import { AttachmentThumbnail } from "../attachment/attachment_thumbnail";
import styles from "./message_bubble.module.css";
import { MessageTimestamp } from "./message_timestamp";

interface PlainMessageProps {
  message: Message;
  className?: string;
  children?: ReactNode;
}

/** What a message says, or said once, with nothing to do. */
export function PlainMessage({ message, className, children }: PlainMessageProps) {
  const { content, item, createDate, lastUpdated } = message;
  return (
    <div className={styles.card}>
      {item && <AttachmentThumbnail item={item} width={200} />}
      <div className={joinClasses(styles.text, className)} dir="auto">
        <Linkify areLinksActive={false}>{content}</Linkify>
      </div>
      <div className={styles.footer}>
        <MessageTimestamp timestamp={lastUpdated ?? createDate} />
        {children}
      </div>
    </div>
  );
}
