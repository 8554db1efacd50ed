import { useEffect, useEffectEvent, useRef } from "react";
import type { PagedList } from "../../console/data/paged_list";

const CHECK_MS = 100;

/**
 * A few short posts may leave the window half empty, so every page that comes asks the question again, and every post
 * that goes. After a failure only a press or the connection does: each further one would bring an alert.
 */
export function useLoadWhileScrolling(list: PagedList<unknown>, distance: number): void {
  const lastY = useRef(0);
  const loadIfNear = useEffectEvent(() => {
    const { scrollY, innerHeight } = window;
    const left = document.documentElement.scrollHeight - scrollY - innerHeight;
    // Who leafs fast is there before the next page comes, unless it is asked for a second earlier.
    const ahead = Math.max(0, scrollY - lastY.current) * (1000 / CHECK_MS);
    lastY.current = scrollY;
    if (!list.hasFailed && left - ahead < distance * innerHeight) list.loadMoreItems();
  });
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    // Often enough, and between frames: within one the browser would have to lay out the page twice.
    const onScroll = () => {
      timer ??= setTimeout(() => {
        timer = undefined;
        loadIfNear();
      }, CHECK_MS);
    };
    window.addEventListener("scroll", onScroll, { passive: true });
    window.addEventListener("resize", onScroll);
    return () => {
      clearTimeout(timer);
      window.removeEventListener("scroll", onScroll);
      window.removeEventListener("resize", onScroll);
    };
  }, []);
  const { items } = list;
  useEffect(() => {
    // By then the new posts have their heights.
    const frame = requestAnimationFrame(() => loadIfNear());
    return () => cancelAnimationFrame(frame);
  }, [items]);
}
