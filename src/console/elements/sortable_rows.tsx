/*
 * Lets rows be dragged up and down by a handle and reports each move as two places, without
 * changing the order itself. SortableRows holds the drag context; every SortableRow reads from it
 * which row is moving and which it is over, and works out its own shift. Until the drop, rows move
 * by CSS transforms alone. Then onMove gets the places, from which moveEntry can build the list
 * that the parent passes back as entries. Ids must be unique, because places are found by them.
 */
import {
  closestCenter,
  DndContext,
  KeyboardCode,
  KeyboardSensor,
  PointerSensor,
  useDndContext,
  useDraggable,
  useDroppable,
  useSensor,
  useSensors,
  type KeyboardCoordinateGetter,
} from "@dnd-kit/core";
import { useContext, type ReactNode } from "react";
import { IconButton } from "../../design/core/icon_button";
import { joinClasses } from "../../design/core/palette";
import { Reorder } from "../../design/icons/reorder";
import { OverlayContainer } from "../../design/overlays/modal";
import styles from "./sortable_rows.module.css";

/** A press becomes a drag after so many pixels. */
const START = 5;

/**
 * An arrow key moves the row by its own height: at y 100 and 48 high, Down leads to 148 and Up to
 * 52. Other keys give undefined, which leaves it where it is.
 */
const stepByRows: KeyboardCoordinateGetter = ({ code }, { currentCoordinates: { x, y }, context }) => {
  const height = context.collisionRect?.height ?? 0;
  const step = { [KeyboardCode.Up]: -height, [KeyboardCode.Down]: height }[code];
  return step === undefined ? undefined : { x, y: y + step };
};

interface SortableRowsProps<Entry> {
  entries: readonly Entry[];
  idOf: (entry: Entry) => string;
  /** Names the row to screen readers. */
  labelOf: (entry: Entry) => string;
  onMove: (from: number, to: number) => void;
  children: (entry: Entry, place: number) => ReactNode;
}

/** A list whose rows are dragged into place, or moved with the arrow keys. */
export function SortableRows<Entry>({ entries, idOf, labelOf, onMove, children }: SortableRowsProps<Entry>) {
  const sensors = useSensors(
    useSensor(PointerSensor, { activationConstraint: { distance: START } }),
    useSensor(KeyboardSensor, { coordinateGetter: stepByRows }),
  );
  const ids = entries.map(idOf);
  // Gives -1 for a row that isn't in the list, and for null, which is what over is when the row is
  // above no target.
  const placeOf = (row: { id: string | number } | null) => ids.indexOf(String(row?.id));
  return (
    <DndContext
      sensors={sensors}
      collisionDetection={closestCenter}
      modifiers={[({ transform }) => ({ ...transform, x: 0 })]}
      // What lies outside of a dialog isn't read.
      accessibility={{ container: useContext(OverlayContainer) }}
      onDragEnd={({ active, over }) => {
        const [from, to] = [placeOf(active), placeOf(over)];
        // A row dropped on its own place or on no target reports nothing.
        if (from !== to && to >= 0) onMove(from, to);
      }}
    >
      <ol className={styles.rows}>
        {entries.map((entry, place) => (
          <SortableRow key={ids[place]} ids={ids} place={place} label={labelOf(entry)}>
            {children(entry, place)}
          </SortableRow>
        ))}
      </ol>
    </DndContext>
  );
}

interface SortableRowProps {
  ids: readonly string[];
  place: number;
  label: string;
  children: ReactNode;
}

function SortableRow({ ids, place, label, children }: SortableRowProps) {
  const id = ids[place]!;
  // The li is the drop target and stays put, while the div inside it is what moves. Were both the
  // same element, the shifts would move the targets during the drag.
  const { setNodeRef: setDropTarget } = useDroppable({ id });
  const { setNodeRef, setActivatorNodeRef, attributes, listeners, transform, isDragging } = useDraggable({
    id,
  });
  const { active, over } = useDndContext();
  const [from, to] = [ids.indexOf(String(active?.id)), ids.indexOf(String(over?.id))];
  // Those that the row passes make room for it.
  const room = active?.rect.current.initial?.height ?? 0;
  // With a dragged row 40 high, going from 1 to 3 shifts places 2 and 3 by -40, and going from 3
  // to 1 shifts places 1 and 2 by 40. Without a target, to is -1 and nothing shifts.
  const shift = from < place && place <= to ? -room : to >= 0 && to <= place && place < from ? room : 0;
  // Only the dragged row has a transform of its own and follows it; the others use the shift.
  // Without a drag from is -1, so all rows rest at 0.
  const y = transform?.y ?? (from < 0 ? 0 : shift);
  return (
    <li ref={setDropTarget}>
      <div
        ref={setNodeRef}
        className={joinClasses(styles.row, isDragging && styles.dragged)}
        style={y ? { transform: `translateY(${y}px)` } : undefined}
      >
        <IconButton
          {...attributes}
          {...(listeners as object)}
          ref={setActivatorNodeRef}
          size="small"
          aria-label={`Move ${label}`}
          className={styles.handle}
        >
          <Reorder />
        </IconButton>
        <div className={styles.content}>{children}</div>
      </div>
    </li>
  );
}

/** The list with one entry moved to another place. */
export function moveEntry<Entry>(entries: readonly Entry[], from: number, to: number): Entry[] {
  // The entry is taken out first, so "to" is its place in the finished list: a, b, c, d with 0 to
  // 2 becomes b, c, a, d. toSpliced copies, so entries stays as it was and can still be read at
  // "from", which must be a place in it.
  return entries.toSpliced(from, 1).toSpliced(to, 0, entries[from]!);
}
