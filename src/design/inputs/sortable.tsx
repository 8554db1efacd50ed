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
  type UniqueIdentifier,
} from "@dnd-kit/core";
import { createContext, useContext, type CSSProperties, type ReactNode } from "react";
import { OverlayContainer } from "../overlays/modal";

/** The ids of the rows, from the top. */
const Order = createContext<readonly string[]>([]);

interface SortableProps {
  /** Of the rows that can be moved, in their order. */
  ids: readonly string[];
  onMove: (from: number, to: number) => void;
  /** What those hear who can't see where the row is. */
  nameOf?: (index: number) => string;
  instructions?: string;
  children: ReactNode;
}

/** Rows that one drags into another order, by hand or with the space bar and the arrows. Each calls `useSortable`. */
export function Sortable({ ids, onMove, nameOf, instructions, children }: SortableProps) {
  const sensors = useSensors(
    useSensor(PointerSensor),
    useSensor(KeyboardSensor, { coordinateGetter: stepToNeighbour }),
  );
  const indexOf = (row: { id: UniqueIdentifier } | null) => ids.indexOf(String(row?.id));
  const say = (row: { id: UniqueIdentifier } | null) => {
    const index = indexOf(row);
    return nameOf?.(index) ?? `Place ${index + 1} of ${ids.length}`;
  };
  return (
    <DndContext
      sensors={sensors}
      collisionDetection={closestCenter}
      modifiers={[({ transform }) => ({ ...transform, x: 0 })]}
      accessibility={{
        // What lies outside of a dialog isn't read.
        container: useContext(OverlayContainer),
        screenReaderInstructions: instructions ? { draggable: instructions } : undefined,
        announcements: {
          onDragStart: ({ active }) => say(active),
          onDragOver: ({ over }) => say(over),
          onDragEnd: ({ over }) => say(over),
          onDragCancel: ({ active }) => say(active),
        },
      }}
      onDragEnd={({ active, over }) => {
        const [from, to] = [indexOf(active), indexOf(over)];
        if (from !== to && to >= 0) onMove(from, to);
      }}
    >
      <Order value={ids}>{children}</Order>
    </DndContext>
  );
}

const stepToNeighbour: KeyboardCoordinateGetter = ({ code }, { context, currentCoordinates }) => {
  const step = { [KeyboardCode.Up]: -1, [KeyboardCode.Down]: 1 }[code];
  const { collisionRect, droppableRects, over } = context;
  if (step === undefined || !collisionRect) return undefined;
  const rows = [...droppableRects].toSorted(([, one], [, other]) => one.top - other.top);
  const neighbour = rows[rows.findIndex(([id]) => id === over?.id) + step]?.[1];
  if (!neighbour) return undefined;
  return { ...currentCoordinates, y: neighbour.top + (neighbour.height - collisionRect.height) / 2 };
};

/**
 * The place of a row takes `placeRef`, and holds what moves, with `row`. It is dragged by its `handle`. Between the places
 * there is no gap.
 */
export function useSortable(id: string, { disabled = false } = {}) {
  const { setNodeRef: placeRef } = useDroppable({ id, disabled });
  const { setNodeRef, setActivatorNodeRef, attributes, listeners, transform, isDragging } = useDraggable({
    id,
    disabled,
  });
  const { active } = useDndContext();
  const shift = useShift(id);
  const y = transform?.y ?? shift;
  const style: CSSProperties = {
    transform: y ? `translateY(${y}px)` : undefined,
    ...(isDragging
      ? { position: "relative", zIndex: 1 }
      : { transition: active ? "transform var(--motionMove)" : undefined }),
  };
  return {
    placeRef,
    row: { ref: setNodeRef, style },
    handle: { ...attributes, ...listeners, ref: setActivatorNodeRef },
    isDragging,
  };
}

/** While a row is dragged, those that it passes make room for it. */
function useShift(id: string): number {
  const ids = useContext(Order);
  const { active, over, droppableRects } = useDndContext();
  if (!active || !over) return 0;
  const [index, from, to] = [id, String(active.id), String(over.id)].map((row) => ids.indexOf(row));
  const room = droppableRects.get(active.id)?.height ?? 0;
  if (from < index && index <= to) return -room;
  return to <= index && index < from ? room : 0;
}

/** The list with the entry in its new place. */
export function moveEntry<Entry>(entries: readonly Entry[], from: number, to: number): Entry[] {
  const moved = [...entries];
  moved.splice(to, 0, ...moved.splice(from, 1));
  return moved;
}
