import { DndContext, MouseSensor, TouchSensor, useSensor, useSensors, type Modifier } from "@dnd-kit/core";
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { useEditor } from "../editor_context";
import { reorderPages } from "../pages/page_operations";
import { rowHeight, type DrawerSizes } from "./drawer_sizes";
import { MultipageNavPage } from "./multipage_nav_page";
import styles from "./page_list.module.css";

interface Props {
  sizes: DrawerSizes;
  onOpenMenu: (button: HTMLElement) => void;
}

/** Pages are moved by dragging them. A finger has to rest first, as it also scrolls. */
export const PageList = observer(function PageList({ sizes, onOpenMenu }: Props) {
  const { pages, navigator } = useEditor();
  const pageIds = pages.pageIdList;
  const [rowsMoved, setRowsMoved] = useState(0);
  const sensors = useSensors(
    useSensor(MouseSensor, { activationConstraint: { distance: 5 } }),
    useSensor(TouchSensor, { activationConstraint: { delay: 500, tolerance: 5 } }),
  );

  const pitch = rowHeight(sizes);
  const from = pageIds.indexOf(navigator.sortingPageId ?? "");
  const to = from + rowsMoved;
  const lastRow = pageIds.length - 1;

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
        end();
        if (from !== to) reorderPages(pages, movePage(pageIds, from, to));
      }}
      onDragCancel={end}
    >
      <div className={styles.list}>
        {pageIds.map((pageId, index) => (
          <MultipageNavPage
            key={pageId}
            pageId={pageId}
            sortIndex={index}
            sizes={sizes}
            shift={shiftOf(index)}
            onOpenMenu={onOpenMenu}
          />
        ))}
      </div>
    </DndContext>
  );
});

function movePage(pageIds: readonly string[], from: number, to: number): string[] {
  const others = pageIds.toSpliced(from, 1);
  return others.toSpliced(to, 0, pageIds[from]);
}
