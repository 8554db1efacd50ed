import { useCallback, useEffect, useRef, type ReactNode } from "react";
import { CircularProgress } from "../../design/core/circular_progress";
import { PullDown } from "../../design/gestures/pull_down";
import styles from "./pull_to_refresh.module.css";

interface PullToRefreshProps {
  onRefresh: () => void;
  /** Seconds for which the spinner stays after the pull. */
  resetTime?: number;
  /** The list, and whatever scrolls with it. */
  children: ReactNode;
}

/** Loads a list anew when a finger pulls it down. */
export function PullToRefresh({ onRefresh, resetTime, children }: PullToRefreshProps) {
  const latest = useRef(onRefresh);
  useEffect(() => {
    latest.current = onRefresh;
  });
  // A list that is drawn again goes on under the finger.
  const refresh = useCallback(() => latest.current(), []);
  return (
    <div className={styles.holder}>
      <PullDown
        onPulldown={refresh}
        resetTimeInSec={resetTime}
        overlay={<CircularProgress size={30} className={styles.spinner} />}
      >
        {children}
      </PullDown>
    </div>
  );
}
