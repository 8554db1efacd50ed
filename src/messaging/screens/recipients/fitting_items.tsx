import { useLayoutEffect, useRef, useState, type ReactNode } from "react";
import { Truncate } from "../../../design/text/truncate";
import styles from "./fitting_items.module.css";

interface FittingItemsProps {
  items: readonly ReactNode[];
  /** Stands for those for which there is no room. Without a number it is only measured. */
  more: (shown?: number) => ReactNode;
}

/** More never fit on a line. */
const MOST = 24;

/** As many things as fit on one line, with commas between them. Only the first may be cut: a single one has no more. */
export function FittingItems({ items, more }: FittingItemsProps) {
  const frame = useRef<HTMLSpanElement>(null);
  const ruler = useRef<HTMLSpanElement>(null);
  const [shown, setShown] = useState(items.length);
  const measured = items.slice(0, MOST);

  useLayoutEffect(() => {
    const measure = () =>
      setShown(countFitting(frame.current!.clientWidth, widthsOf(ruler.current!), items.length));
    const watcher = new ResizeObserver(measure);
    watcher.observe(frame.current!);
    watcher.observe(ruler.current!);
    return () => watcher.disconnect();
  }, [items.length]);

  const isCut = shown < items.length;
  const withComma = (item: ReactNode, place: number, { length }: readonly ReactNode[]) => (
    // eslint-disable-next-line react/no-array-index-key -- each stands at its place
    <span key={place} className={place ? styles.whole : styles.first}>
      <Truncate display="block">{item}</Truncate>
      {place < length - 1 && ", "}
    </span>
  );
  return (
    <span ref={frame} className={styles.line}>
      {items.slice(0, shown).map(withComma)}
      {isCut && <span className={styles.more}>{more(shown)}</span>}
      <span ref={ruler} aria-hidden inert className={styles.ruler}>
        {measured.map(withComma)}
        {items.length > 1 && <span className={styles.more}>{more()}</span>}
      </span>
    </span>
  );
}

function widthsOf(ruler: HTMLElement): number[] {
  return Array.from(ruler.children, (child) => child.getBoundingClientRect().width);
}

/** The last width is that of the words for the others. */
export function countFitting(room: number, widths: readonly number[], count: number): number {
  if (count < 2) return count;
  const items = widths.slice(0, -1);
  const all = items.reduce((sum, width) => sum + width, 0);
  if (items.length === count && all <= room) return count;
  let left = room - widths.at(-1)!;
  const overflowing = items.findIndex((width) => (left -= width) < 0);
  return Math.max(1, overflowing < 0 ? items.length : overflowing);
}
