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
      setRows(spanOf(element.scrollTop, element.clientHeight - offsetHeight, ROW_HEIGHT));
    };
    update();
    const resizes = new ResizeObserver(update);
    resizes.observe(element);
    element.addEventListener("scroll", update, { passive: true });
    return () => {
      resizes.disconnect();
      element.removeEventListener("scroll", update);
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
