/*
 * Follows one finger, or the mouse, from where it came down and reports a direction when it lifts.
 * Each move works out the direction anew from the start, so the last move decides, not the first.
 * Start and direction live in the effect's closure, while the functions to call come from a ref
 * that each drawing refreshes.
 */
import { useEffect, useRef, type CSSProperties, type ReactNode } from "react";

type Direction = "Left" | "Right" | "Up" | "Down";

interface SwipeFunctions extends Partial<Record<`onSwiped${Direction}`, () => void>> {
  /** Any direction. */
  onSwiped?: (direction: Direction) => void;
}

interface SwipeableProps {
  swipeFns: SwipeFunctions;
  isSwipeDisabled?: boolean;
  enableMouseSwipe?: boolean;
  style?: CSSProperties;
  className?: string;
  children: ReactNode;
}

const SHORTEST_SWIPE = 10;

interface Point {
  clientX: number;
  clientY: number;
}

/** Tells of swipes with a finger, and with the mouse if asked to. The page scrolls on where no function waits. */
export function Swipeable({ swipeFns, isSwipeDisabled, enableMouseSwipe, ...props }: SwipeableProps) {
  const area = useRef<HTMLDivElement>(null);
  // Read at the time of the event, so new functions or a change of isSwipeDisabled take effect
  // without attaching the listeners again, even in the middle of a swipe.
  const functions = useRef<SwipeFunctions>({});
  useEffect(() => {
    functions.current = isSwipeDisabled ? {} : swipeFns;
  });

  useEffect(() => {
    const element = area.current!;
    let start: Point | undefined;
    let direction: Direction | undefined;

    const begin = (point: Point | undefined) => {
      start = point;
      direction = undefined;
    };
    const move = (event: Event, point: Point) => {
      if (!start) return;
      direction = directionOf(start, point);
      // A finger that goes 30 px right and comes back to 4 px has no direction again, and lifting
      // it reports nothing. Moves that can't be cancelled still count.
      if (!direction || !event.cancelable) return;
      const { onSwiped, [`onSwiped${direction}` as const]: own } = functions.current;
      if (onSwiped || own) event.preventDefault();
    };
    const end = () => {
      const swiped = start && direction;
      // Cleared before the functions run, so a further touchend or mouseup without a new start
      // reports nothing.
      begin(undefined);
      if (!swiped) return;
      functions.current.onSwiped?.(swiped);
      functions.current[`onSwiped${swiped}`]?.();
    };

    const listeners = new AbortController();
    const listening = { passive: false, signal: listeners.signal };
    element.addEventListener("touchstart", (event) => begin(singleTouch(event)), listening);
    element.addEventListener(
      "touchmove",
      (event) => {
        const touch = singleTouch(event);
        // A second finger ends the swipe until the next touchstart with a single one.
        if (touch) move(event, touch);
        else begin(undefined);
      },
      listening,
    );
    element.addEventListener("touchend", end, listening);
    element.addEventListener("touchcancel", () => begin(undefined), listening);
    if (enableMouseSwipe) {
      element.addEventListener("mousedown", begin, listening);
      // On the document, so that a drag goes on, and ends, outside the element too.
      document.addEventListener("mousemove", (event) => move(event, event), listening);
      document.addEventListener("mouseup", end, listening);
    }
    return () => listeners.abort();
  }, [enableMouseSwipe]);

  return <div {...props} ref={area} />;
}

function singleTouch({ touches }: TouchEvent): Touch | undefined {
  return touches.length === 1 ? touches[0] : undefined;
}

/**
 * The longer axis wins, and a tie goes to the vertical: 12 px right and 12 px down is "Down", 15
 * px left and 6 px down is "Left".
 */
function directionOf(start: Point, point: Point): Direction | undefined {
  const x = point.clientX - start.clientX;
  const y = point.clientY - start.clientY;
  if (Math.max(Math.abs(x), Math.abs(y)) < SHORTEST_SWIPE) return undefined;
  if (Math.abs(x) > Math.abs(y)) return x > 0 ? "Right" : "Left";
  return y > 0 ? "Down" : "Up";
}
