import { observer } from "mobx-react-lite";
import { useEffect, useLayoutEffect, useRef, useState, type ReactNode } from "react";
import { Virtuoso, type StateSnapshot, type VirtuosoHandle } from "react-virtuoso";
import { ListEnd } from "../../console/elements/list_end";
import { entryId, type PostEntry } from "../records/posts";
import { useLoadWhileScrolling } from "./load_while_scrolling";
import type { PagedList } from "../../console/data/paged_list";
import { PlaceInList } from "./place_in_list";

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
}

/** Pixels above and below the window in which posts are ready before one sees them. */
const READY = { top: 1200, bottom: 2400 };

/** The frame's bar lies over the top of the page. */
const FRAME_BAR = 76;

/** Posts below each other. Only those around the window are in the page. */
export const PostList = observer(function PostList<Listed>(props: PostListProps<Listed>) {
  const { list, renderEntry, distance = 2, startId } = props;
  const idOf = props.idOf ?? (entryId as (entry: unknown) => string);
  useLoadWhileScrolling(list, distance);
  const [heights] = useState(() => list.start?.heights ?? new Map<string, number>());
  const virtuoso = useRef<VirtuosoHandle>(null);
  useLayoutEffect(() => {
    list.readPlace = () => {
      let scroll: StateSnapshot | undefined;
      virtuoso.current?.getState((state) => (scroll = state));
      return scroll && { scroll, heights };
    };
  }, [list, heights]);
  useEffect(() => {
    list.start = undefined;
  });
  const startIndex = startId ? list.items.findIndex((entry) => idOf(entry) === startId) : -1;
  const start = list.start
    ? {
        restoreStateFrom: list.start.scroll,
        // Slow devices scroll down there before they have measured anything. From then on the list has its own height.
        style: { height: list.items.reduce((sum, entry) => sum + (heights.get(idOf(entry)) ?? 0), 0) },
      }
    : startIndex > 0
      ? { initialTopMostItemIndex: { index: startIndex, offset: -FRAME_BAR } }
      : // The first one needn't wait until the window is measured.
        { initialItemCount: 1 };
  return (
    <>
      {list.items.length > 0 && (
        <Virtuoso
          key={list.path}
          ref={virtuoso}
          useWindowScroll
          data={list.items}
          computeItemKey={(_, entry) => idOf(entry)}
          itemContent={(index, entry) => (
            <PlaceInList
              isFirst={!index}
              id={idOf(entry)}
              heights={heights}
              render={() => renderEntry(entry)}
            />
          )}
          itemSize={(element) => {
            const { offsetHeight } = element;
            heights.set(element.firstElementChild!.id, offsetHeight);
            return offsetHeight;
          }}
          increaseViewportBy={READY}
          {...start}
        />
      )}
      <ListEnd list={list} />
    </>
  );
}) as <Listed = PostEntry>(props: PostListProps<Listed>) => ReactNode;
