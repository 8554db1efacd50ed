import {
  closestCenter,
  DndContext,
  KeyboardSensor,
  PointerSensor,
  useDraggable,
  useDroppable,
  useSensor,
  useSensors,
  type DragEndEvent,
} from "@dnd-kit/core";
import type { ReactNode } from "react";
import { joinClasses } from "../core/join_classes";
import { Reorder } from "../icons/reorder";
import styles from "./sortable_list.module.css";

interface SortableListProps<Entry> {
  entries: readonly Entry[];
  idOf: (entry: Entry) => string;
  onMove: (from: number, to: number) => void;
  children: (entry: Entry, index: number) => ReactNode;
}

/** Rows that one drags into another order, by hand or with the space bar and the arrows. */
export function SortableList<Entry>({ entries, idOf, onMove, children }: SortableListProps<Entry>) {
  // A press on what stands in a row is none on the row.
  const sensors = useSensors(
    useSensor(PointerSensor, { activationConstraint: { distance: 5 } }),
    useSensor(KeyboardSensor),
  );
  const drop = ({ active, over }: DragEndEvent) => {
    const placeOf = (id: unknown) => entries.findIndex((entry) => idOf(entry) === id);
    if (over && over.id !== active.id) onMove(placeOf(active.id), placeOf(over.id));
  };
  return (
    <DndContext sensors={sensors} collisionDetection={closestCenter} onDragEnd={drop}>
      <ol className={styles.list}>
        {entries.map((entry, index) => (
          <Row key={idOf(entry)} id={idOf(entry)}>
            {children(entry, index)}
          </Row>
        ))}
      </ol>
    </DndContext>
  );
}

function Row({ id, children }: { id: string; children: ReactNode }) {
  const { attributes, listeners, setNodeRef, setActivatorNodeRef, transform, isDragging } = useDraggable({
    id,
  });
  const place = useDroppable({ id });
  return (
    <li
      ref={(element) => {
        setNodeRef(element);
        place.setNodeRef(element);
      }}
      className={joinClasses(
        styles.row,
        isDragging && styles.dragged,
        place.isOver && !isDragging && styles.target,
      )}
      style={{ transform: transform ? `translateY(${transform.y}px)` : undefined }}
    >
      <button
        type="button"
        ref={setActivatorNodeRef}
        className={styles.handle}
        {...attributes}
        {...listeners}
        aria-label="Move"
      >
        <Reorder size={20} />
      </button>
      <div className={styles.content}>{children}</div>
    </li>
  );
}

/** The list with the entry in its new place. */
export function moveEntry<Entry>(entries: readonly Entry[], from: number, to: number): Entry[] {
  const moved = [...entries];
  moved.splice(to, 0, ...moved.splice(from, 1));
  return moved;
}
