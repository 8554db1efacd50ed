import { observer } from "mobx-react-lite";
import { useEffect, useEffectEvent, type ReactNode } from "react";
import { Virtuoso } from "react-virtuoso";
import { CircularProgress } from "../../design/core/circular_progress";
import { entryId, type HeldEntry } from "../records/held_item";
import type { PagedList } from "./paged_list";
import styles from "./post_list.module.css";

interface PostListProps {
  list: PagedList<HeldEntry>;
  /** Must not change from one drawing to the next, or every post is drawn again. */
  renderEntry: (entry: HeldEntry) => ReactNode;
  /** How many windows before the end the next page is asked for. */
  distance?: number;
  /** Where somebody left the list. */
  startId?: string | null;
  /** Tells the waiting of this feed from others in reports. */
  spinnerName: string;
}

/** Pixels above and below the window in which posts are ready before one sees them. */
const READY = { top: 600, bottom: 1200 };

/** Posts below each other. Only those around the window are in the page. */
export const PostList = observer(function PostList(props: PostListProps) {
  const { list, renderEntry, distance = 2, startId, spinnerName } = props;
  useLoadWhileScrolling(list, distance);
  const startIndex = startId ? list.items.findIndex((entry) => entryId(entry) === startId) : -1;
  return (
    <>
      {list.items.length > 0 && (
        <Virtuoso
          useWindowScroll
          data={list.items}
          computeItemKey={(_, entry) => entryId(entry)}
          itemContent={(_, entry) => <Entry entry={entry} renderEntry={renderEntry} />}
          increaseViewportBy={READY}
          initialTopMostItemIndex={startIndex > 0 ? startIndex : undefined}
        />
      )}
      {list.isLoading && (
        <CircularProgress
          className={styles.waiting}
          debugMessage={`${spinnerName}-${list.items.length ? "scrolling" : "initial"}`}
        />
      )}
    </>
  );
});

function Entry({ entry, renderEntry }: { entry: HeldEntry } & Pick<PostListProps, "renderEntry">) {
  return (
    <div id={entryId(entry)} className={styles.entry}>
      {renderEntry(entry)}
    </div>
  );
}

/** A few short posts may leave the window half empty, so every page that comes asks the question again. */
function useLoadWhileScrolling(list: PagedList<HeldEntry>, distance: number): void {
  const loadIfNear = useEffectEvent(() => {
    const { scrollHeight } = document.documentElement;
    const left = scrollHeight - window.scrollY - window.innerHeight;
    if (left < distance * window.innerHeight) list.loadMoreItems();
  });
  useEffect(() => {
    const onScroll = () => loadIfNear();
    window.addEventListener("scroll", onScroll, { passive: true });
    window.addEventListener("resize", onScroll);
    return () => {
      window.removeEventListener("scroll", onScroll);
      window.removeEventListener("resize", onScroll);
    };
  }, []);
  const { progress } = list;
  useEffect(() => {
    // By then the new posts have their heights.
    const frame = requestAnimationFrame(() => loadIfNear());
    return () => cancelAnimationFrame(frame);
  }, [progress]);
}
