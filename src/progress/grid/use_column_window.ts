import { useLayoutEffect, useState, type RefObject } from "react";

/** As in the styles of the grid. */
const COLUMN_WIDTH = 75;
/** On each side, so that the next one stands there when it comes into sight. */
const SPARE = 2;

/** The columns on screen: from the first to before the last. */
export function useColumnWindow(
  scroller: RefObject<HTMLElement | null>,
  count: number,
): [first: number, last: number] {
  const [seen, setSeen] = useState<[number, number]>([0, 24]);
  useLayoutEffect(() => {
    const element = scroller.current!;
    const update = () => {
      // Counted backwards in languages that are read from right to left.
      const scrolled = Math.abs(element.scrollLeft);
      const first = Math.floor(scrolled / COLUMN_WIDTH) - SPARE;
      const last = Math.ceil((scrolled + element.clientWidth) / COLUMN_WIDTH) + SPARE;
      setSeen((before) => (before[0] === first && before[1] === last ? before : [first, last]));
    };
    const resizes = new ResizeObserver(update);
    resizes.observe(element);
    element.addEventListener("scroll", update, { passive: true });
    return () => {
      resizes.disconnect();
      element.removeEventListener("scroll", update);
    };
  }, [scroller]);
  const first = Math.max(0, Math.min(seen[0], count));
  return [first, Math.min(Math.max(seen[1], first), count)];
}
