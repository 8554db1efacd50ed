/*
 * Draws placeholders for the list of conversations and for the messages of one, while they load.
 * Both repeat a row as often as the caller asks and vary it by odd and even index, so the rows
 * look uneven yet stay the same on every render.
 */
import type { ReactNode } from "react";
import { useProfiler } from "../../../core/tracking/render_profiler";
import { Skeleton } from "../../../design/core/skeleton";
import { useIsWidescreen } from "../../../design/theme/use_is_widescreen";
import styles from "./skeletons.module.css";

/**
 * Gives the indexes to map over: 3 becomes [0, 1, 2], and 0 becomes an empty array, so no rows.
 */
const count = (length: number) => Array.from({ length }, (_, index) => index);

/** Conversations that are on their way. */
export function ConversationsListSkeleton({ numPreviews }: { numPreviews: number }) {
  useProfiler("ConversationsListSkeleton");
  return (
    <div data-testid=":msg-loading-conversations-list" aria-busy>
      {count(numPreviews).map((index) => (
        <div key={index} className={styles.row}>
          <Skeleton variant={index % 2 ? "rect" : "circle"} width={40} height={40} />
          <div className={styles.lines}>
            <Skeleton width="60%" />
            <Skeleton width="30%" />
            <Skeleton width={index % 2 ? "90%" : "80%"} />
          </div>
        </div>
      ))}
    </div>
  );
}

interface ConversationSkeletonProps {
  numMessages: number;
  /** Holds the place of the composer. */
  children?: ReactNode;
}

/** A conversation that is on its way. */
export function ConversationSkeleton({ numMessages, children }: ConversationSkeletonProps) {
  // On a wide screen an even row has one line of 400 * 1.25 = 500 and an odd row two lines of 400;
  // otherwise these are 250 and 200.
  const width = useIsWidescreen() ? 400 : 200;
  return (
    <>
      <div className={styles.messages} aria-busy>
        {count(numMessages).map((index) => (
          <div key={index} className={styles.message}>
            <Skeleton variant="circle" width={34} height={34} animation={false} />
            <div className={styles.bubble}>
              <Skeleton width={index % 2 ? width : width * 1.25} />
              {index % 2 === 1 && <Skeleton width={width} />}
              <Skeleton width={70} animation={false} />
            </div>
          </div>
        ))}
      </div>
      {children}
    </>
  );
}
