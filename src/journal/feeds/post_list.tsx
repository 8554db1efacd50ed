import { observer } from "mobx-react-lite";
import { useEffect, useEffectEvent, useRef, useState, type ReactNode } from "react";
import { flushSync } from "react-dom";
import { Virtuoso } from "react-virtuoso";
import { TryAgain } from "../../console/elements/try_again";
import { CircularProgress } from "../../design/core/circular_progress";
import { entryId, type PostEntry } from "../records/posts";
import type { PagedList } from "./paged_list";
import styles from "./post_list.module.css";
import { waitForTurn } from "./turns";

interface PostListProps<Listed = PostEntry> {
  list: PagedList<Listed>;
  /** Of other entries than posts and comments. */
  idOf?: (entry: Listed) => string;
  /** Must not change from one drawing to the next, or every post is drawn again. */
  renderEntry: (entry: Listed) => ReactNode;
  /** How many windows before the end the next page is asked for. */
  distance?: number;
  /** Where somebody left the list. */
  startId?: string | null;
  /** Tells the waiting of this feed from others in reports. */
  spinnerName: string;
}

/** Pixels above and below the window in which posts are ready before one sees them. */
const READY = { top: 1200, bottom: 2400 };

/** The frame's bar lies over the top of the page. */
const FRAME_BAR = 76;

/** Of a post that was never drawn. */
const USUAL_HEIGHT = 640;

/** Posts below each other. Only those around the window are in the page. */
export const PostList = observer(function PostList<Listed>(props: PostListProps<Listed>) {
  const { list, renderEntry, distance = 2, startId, spinnerName } = props;
  const idOf = props.idOf ?? (entryId as (entry: unknown) => string);
  useLoadWhileScrolling(list, distance);
  const [heights] = useState(() => new Map<string, number>());
  const startIndex = startId ? list.items.findIndex((entry) => idOf(entry) === startId) : -1;
  return (
    <>
      <Virtuoso
        useWindowScroll
        data={list.items}
        computeItemKey={(_, entry) => idOf(entry)}
        itemContent={(index, entry) => (
          <Entry isFirst={!index} id={idOf(entry)} heights={heights} render={() => renderEntry(entry)} />
        )}
        itemSize={(element) => {
          const { offsetHeight } = element;
          heights.set(element.firstElementChild!.id, offsetHeight);
          return offsetHeight;
        }}
        increaseViewportBy={READY}
        initialTopMostItemIndex={startIndex > 0 ? { index: startIndex, offset: -FRAME_BAR } : undefined}
      />
      {list.isLoading && (
        <CircularProgress
          className={styles.waiting}
          debugMessage={`${spinnerName}-${list.items.length ? "scrolling" : "initial"}`}
        />
      )}
      {list.hasFailed && !list.isLoading && <TryAgain onClick={list.loadMoreItems} />}
    </>
  );
}) as <Listed = PostEntry>(props: PostListProps<Listed>) => ReactNode;

interface EntryProps {
  id: string;
  render: () => ReactNode;
  heights: ReadonlyMap<string, number>;
  /** People wait for it. */
  isFirst: boolean;
}

/** Keeps the post's place until its card is drawn. */
function Entry({ id, render, heights, isFirst }: EntryProps) {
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
    <div ref={place} id={id} style={{ height: heights.get(id) ?? USUAL_HEIGHT }} />
  );
}

const CHECK_MS = 100;

/**
 * A few short posts may leave the window half empty, so every page that comes asks the question again, and every post
 * that goes. After a failure only a press or the connection does: each further one would bring an alert.
 */
function useLoadWhileScrolling(list: PagedList<unknown>, distance: number): void {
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
