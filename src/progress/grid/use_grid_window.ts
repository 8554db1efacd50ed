import { useLayoutEffect, useState, type RefObject } from "react";

/** As in the styles of the grid. */
export const COLUMN_WIDTH = 75;
export const ROW_HEIGHT = 49;
/** On each side, so that the next ones stand there when they come into sight. */
const SPARE = 2;

/** From the first column or row to before the last. */
export type Span = readonly [first: number, last: number];

interface GridWindow {
  columns: Span;
  rows: Span;
}

const NOTHING: Span = [0, 0];

/** The part of a grid that is on screen. Heads and names cover as much of it as the corner between them is large. */
export function useGridWindow(
  scroller: RefObject<HTMLElement | null>,
  corner: RefObject<HTMLElement | null>,
): GridWindow {
  const [columns, setColumns] = useState<Span>(NOTHING);
  const [rows, setRows] = useState<Span>(NOTHING);
  useLayoutEffect(() => {
    const element = scroller.current!;
    const update = () => {
      // Counted backwards in languages that are read from right to left.
      const left = Math.abs(element.scrollLeft);
      const { offsetWidth, offsetHeight } = corner.current!;
      setColumns(spanOf(left, element.clientWidth - offsetWidth, COLUMN_WIDTH));
      // Where the page scrolls, the grid is as high as all its rows, and the window cuts them off.
      const { top, width } = element.getBoundingClientRect();
      const zoom = width / element.offsetWidth || 1;
      const start = top / zoom + offsetHeight;
      const height = Math.min(element.clientHeight - offsetHeight, innerHeight / zoom - Math.max(0, start));
      setRows(spanOf(element.scrollTop + Math.max(0, -start), Math.max(0, height), ROW_HEIGHT));
    };
    update();
    const resizes = new ResizeObserver(update);
    resizes.observe(element);
    const listening = new AbortController();
    const options = { capture: true, passive: true, signal: listening.signal };
    // Of the grid and of the page.
    addEventListener("scroll", update, options);
    addEventListener("resize", update, options);
    return () => {
      resizes.disconnect();
      listening.abort();
    };
  }, [scroller, corner]);
  return { columns, rows };
}

/** Where a filter has left less than was scrolled through, the last ones show. */
export function within([first, last]: Span, count: number): Span {
  const start = Math.max(0, Math.min(first, count - (last - first)));
  return [start, start + last - first];
}

/** The same span stays the same object, so that nothing is drawn again. */
function spanOf(scrolled: number, length: number, size: number): (before: Span) => Span {
  const first = Math.max(0, Math.floor(scrolled / size) - SPARE);
  const last = Math.ceil((scrolled + length) / size) + SPARE;
  return (before) => (before[0] === first && before[1] === last ? before : [first, last]);
}
