import { useEffect, useRef, type ReactNode } from "react";
import { attachPullDown } from "./attach_pull_down";
import styles from "./pull_down.module.css";

interface PullDownProps {
  onPulldown: () => void;
  /** Shown above the children while they are pulled. */
  overlay: ReactNode;
  resetTimeInSec?: number;
  threshold?: number;
  options?: AddEventListenerOptions;
  maxPullHeight?: number;
  children: ReactNode;
}

export function PullDown({
  onPulldown,
  overlay,
  resetTimeInSec,
  threshold,
  options,
  maxPullHeight,
  children,
}: PullDownProps) {
  const holder = useRef<HTMLDivElement>(null);
  const content = useRef<HTMLDivElement>(null);

  useEffect(
    () =>
      attachPullDown(
        content.current!,
        holder.current,
        onPulldown,
        resetTimeInSec,
        threshold,
        options,
        maxPullHeight,
      ),
    [onPulldown, resetTimeInSec, threshold, options, maxPullHeight],
  );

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
