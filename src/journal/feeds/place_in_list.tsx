import { useEffect, useRef, useState, type ReactNode } from "react";
import { flushSync } from "react-dom";
import styles from "./post_list.module.css";
import { waitForTurn } from "./turns";

/** Of a post that was never drawn. */
const USUAL_HEIGHT = 640;

interface PlaceInListProps {
  id: string;
  render: () => ReactNode;
  /** Of those that were drawn before. */
  heights?: ReadonlyMap<string, number>;
  /** People wait for it. */
  isFirst: boolean;
}

/** Keeps the post's place until its card is drawn. */
export function PlaceInList({ id, render, heights, isFirst }: PlaceInListProps) {
  const place = useRef<HTMLDivElement>(null);
  const [isDrawn, setDrawn] = useState(isFirst);
  useEffect(() => {
    if (isDrawn) return undefined;
    return waitForTurn(place.current!, () => flushSync(() => setDrawn(true)));
  }, [isDrawn]);
  return isDrawn ? (
    <div id={id} className={styles.entry}>
      {render()}
    </div>
  ) : (
    <div ref={place} id={id} style={{ height: heights?.get(id) ?? USUAL_HEIGHT }} />
  );
}
