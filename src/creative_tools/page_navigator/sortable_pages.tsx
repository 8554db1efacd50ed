/*
 * Lets pages be reordered by dragging their rows. The start of a drag puts the page's id into the
 * navigator store, and each move turns the distance in pixels into a whole number of rows, from
 * which the other rows get their shift. The page list itself changes only on a drop, so a
 * cancelled drag has nothing to restore there.
 */
import {
  DndContext,
  MouseSensor,
  TouchSensor,
  useDraggable,
  useSensor,
  useSensors,
  type Modifier,
} from "@dnd-kit/core";
import { observer } from "mobx-react-lite";
import { useLayoutEffect, useState } from "react";
import { useEditor } from "../editor_context";
import { reorderPages } from "../pages/page_operations";
import { rowHeight } from "./drawer_sizes";
import { MultipageNavPage, type PageRowProps } from "./multipage_nav_page";
import type { PageListProps } from "./page_list";

/** Pages are moved by dragging them. A finger has to rest first, as it also scrolls. */
export default observer(function SortablePages({ sizes, onOpenMenu }: PageListProps) {
  const { pages, navigator } = useEditor();
  const pageIds = pages.pageIdList;
  // Signed and in whole rows: -2 means two places up. It is 0 when no drag is going on.
  const [rowsMoved, setRowsMoved] = useState(0);
  // A mouse has to travel 5 pixels first, so a plain click doesn't start a drag.
  const sensors = useSensors(
    useSensor(MouseSensor, { activationConstraint: { distance: 5 } }),
    useSensor(TouchSensor, { activationConstraint: { delay: 500, tolerance: 5 } }),
  );

  const pitch = rowHeight(sizes);
  const from = pageIds.indexOf(navigator.sortingPageId ?? "");
  const to = from + rowsMoved;
  const lastRow = pageIds.length - 1;

  // With four pages, a pitch of 100 and `from` at 1, y stays between -100 and 200.
  const keepInList: Modifier = ({ transform }) => ({
    ...transform,
    x: 0,
    y: Math.min(Math.max(transform.y, -from * pitch), (lastRow - from) * pitch),
  });

  const end = () => {
    navigator.endSorting();
    setRowsMoved(0);
  };

  /** Makes room where the page would go. */
  const shiftOf = (index: number) => {
    // From 1 to 3, rows 2 and 3 move up by one pitch. From 3 to 1, rows 1 and 2 move down.
    if (from < 0 || index === from) return 0;
    if (index > from && index <= to) return -pitch;
    return index < from && index >= to ? pitch : 0;
  };

  const say = (index: number) => `Page ${index + 1} of ${pageIds.length}`;

  return (
    <DndContext
      sensors={sensors}
      modifiers={[keepInList]}
      accessibility={{
        announcements: {
          onDragStart: ({ active }) => say(pageIds.indexOf(String(active.id))),
          onDragMove: () => say(to),
          onDragOver: () => say(to),
          onDragEnd: () => say(to),
          onDragCancel: () => say(from),
        },
      }}
      onDragStart={({ active }) => navigator.startSorting(String(active.id))}
      onDragMove={({ delta }) =>
        setRowsMoved(Math.min(Math.max(Math.round(delta.y / pitch), -from), lastRow - from))
      }
      onDragEnd={() => {
        // `from` and `to` are constants of this render, so they still hold the drop after the
        // reset.
        end();
        if (from !== to) reorderPages(pages, movePage(pageIds, from, to));
      }}
      onDragCancel={end}
    >
      {pageIds.map((pageId, index) => (
        <SortablePage
          key={pageId}
          pageId={pageId}
          sortIndex={index}
          sizes={sizes}
          shift={shiftOf(index)}
          onOpenMenu={onOpenMenu}
        />
      ))}
    </DndContext>
  );
});

interface SortablePageProps extends PageRowProps {
  /** Pixels by which it makes room for the page that is being moved. */
  shift: number;
}

const SortablePage = observer(function SortablePage({ shift, ...row }: SortablePageProps) {
  const { navigator } = useEditor();
  const { pageId } = row;
  const { node, setNodeRef, listeners, transform } = useDraggable({
    id: pageId,
    disabled: navigator.isMenuOpen,
  });
  // It may take the place of the row on which somebody stood who adds pages with the keyboard.
  useLayoutEffect(() => {
    const thumbnail = node.current?.querySelector<HTMLElement>("[aria-current]");
    if (navigator.hasFocus) thumbnail?.focus({ preventScroll: true });
  }, [navigator, node]);
  const offset = navigator.sortingPageId === pageId ? (transform?.y ?? 0) : shift;
  return <MultipageNavPage {...row} ref={setNodeRef} listeners={listeners} offset={offset} />;
});

/**
 * `to` counts in the list without the moved page: taking a from 0 to 2 in a, b, c leaves b, c and
 * then gives b, c, a. Both steps copy, so `pageIds` stays as it was.
 */
function movePage(pageIds: readonly string[], from: number, to: number): string[] {
  const others = pageIds.toSpliced(from, 1);
  return others.toSpliced(to, 0, pageIds[from]);
}
