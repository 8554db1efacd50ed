/*
 * Draws a hidden overlay before the content and hands both elements to attachPullDown, along with
 * the callback and the limits. What that returns serves as the effect's cleanup.
 */
import { useEffect, useRef, type ReactNode } from "react";
import { attachPullDown, type PullDownOptions } from "./attach_pull_down";
import styles from "./pull_down.module.css";

interface PullDownProps extends Omit<PullDownOptions, "overlay" | "capture"> {
  onPulldown: () => void;
  /** Shown above the children while they are pulled. */
  overlay: ReactNode;
  children: ReactNode;
}

export function PullDown({
  onPulldown,
  overlay,
  resetTimeInSec,
  threshold,
  maxPullHeight,
  children,
}: PullDownProps) {
  const holder = useRef<HTMLDivElement>(null);
  const content = useRef<HTMLDivElement>(null);

  // A new onPulldown detaches and attaches again, so callers should keep the same function from
  // one drawing to the next.
  useEffect(() => {
    const options = { overlay: holder.current, resetTimeInSec, threshold, maxPullHeight };
    return attachPullDown(content.current!, onPulldown, options);
  }, [onPulldown, resetTimeInSec, threshold, maxPullHeight]);

  return (
    <>
      <div ref={holder} className={styles.overlay} hidden>
        {overlay}
      </div>
      <div ref={content} className={styles.content}>
        {children}
      </div>
    </>
  );
}
