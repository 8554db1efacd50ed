/*
 * Draws entries as a list whose rows are dragged by a handle. What `idOf` returns is at once React
 * key, place in the order and drag id, so it must be unique and survive a move. The order isn't
 * kept here: `onMove` reports two indexes, and the caller passes the entries rearranged.
 */
import type { ReactNode } from "react";
import { joinClasses } from "../core/join_classes";
import { Reorder } from "../icons/reorder";
import { Sortable, useSortable } from "./sortable";
import styles from "./sortable_list.module.css";

interface SortableListProps<Entry> {
  entries: readonly Entry[];
  idOf: (entry: Entry) => string;
  onMove: (from: number, to: number) => void;
  children: (entry: Entry, index: number) => ReactNode;
}

/** Rows with a frame and a handle. */
export function SortableList<Entry>({ entries, idOf, onMove, children }: SortableListProps<Entry>) {
  return (
    <Sortable ids={entries.map(idOf)} onMove={onMove}>
      <ol className={styles.list}>
        {entries.map((entry, index) => (
          <Row key={idOf(entry)} id={idOf(entry)}>
            {children(entry, index)}
          </Row>
        ))}
      </ol>
    </Sortable>
  );
}

function Row({ id, children }: { id: string; children: ReactNode }) {
  // The list item stays put as the place to drop on, while the box inside it carries the shift.
  const { placeRef, row, handle, isDragging } = useSortable(id);
  return (
    <li ref={placeRef} className={styles.place}>
      <div {...row} className={joinClasses(styles.row, isDragging && styles.dragged)}>
        <button type="button" {...handle} className={styles.handle} aria-label="Move">
          <Reorder size={20} />
        </button>
        <div className={styles.content}>{children}</div>
      </div>
    </li>
  );
}
