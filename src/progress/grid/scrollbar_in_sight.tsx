import { useEffect, useRef, type CSSProperties, type RefObject } from "react";
import styles from "./progress_grid.module.css";

/**
 * Where the page scrolls, the grid's own scrollbar would lie below the last student. This one stays at the lower edge of the
 * window, for those who have nothing but a mouse.
 */
export function ScrollbarInSight({ of, size }: { of: RefObject<HTMLElement | null>; size: CSSProperties }) {
  const bar = useRef<HTMLDivElement>(null);
  useEffect(() => scrollTogether(of.current!, bar.current!), [of]);
  return (
    <div ref={bar} aria-hidden tabIndex={-1} className={styles.scrollbar} style={size}>
      <div />
    </div>
  );
}

/** Sideways. Each moves the other, but not back again: by then its own hand may have moved on. */
function scrollTogether(one: HTMLElement, other: HTMLElement): () => void {
  const listening = new AbortController();
  const moved = new Map<HTMLElement, number>();
  const follow = (leader: HTMLElement, follower: HTMLElement) => {
    const move = () => {
      const { scrollLeft } = leader;
      if (moved.get(leader) === scrollLeft) return;
      moved.delete(leader);
      follower.scrollLeft = scrollLeft;
      moved.set(follower, follower.scrollLeft);
    };
    leader.addEventListener("scroll", move, { passive: true, signal: listening.signal });
  };
  follow(one, other);
  follow(other, one);
  return () => listening.abort();
}
