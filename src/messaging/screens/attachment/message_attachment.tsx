import { Suspense } from "react";
import { lazyComponent } from "../../../core/utils/load_on_demand";
import { CircularProgress } from "../../../design/core/circular_progress";
import type { MessageAttachmentCardProps } from "./attachment_card";
import styles from "./attachment_card.module.css";

const MessageAttachmentCard = lazyComponent(() => import("./attachment_card"));

/** A post within its message. The viewer of posts comes with the first one. */
export function MessageAttachment(props: MessageAttachmentCardProps) {
  const placeholder = (
    <div className={`${styles.card} ${styles.waiting}`}>
      <CircularProgress />
    </div>
  );
  return (
    <Suspense fallback={placeholder}>
      <MessageAttachmentCard {...props} />
    </Suspense>
  );
}
