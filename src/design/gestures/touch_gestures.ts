export interface TouchPoint {
  clientX: number;
  clientY: number;
}

interface GestureTest {
  /** Where the finger came down, the last point that was accepted, and the one in question. */
  start: TouchPoint;
  prev: TouchPoint;
  next: TouchPoint;
  /** How far the finger may stray to the side, as a share of its way. */
  tangentMargin: number;
  /** The way that the finger must have gone, in pixels. */
  threshold: number;
  event: TouchEvent;
}

export type GestureHandlers = Record<
  "touchstart" | "touchmove" | "touchend" | "touchcancel",
  (event: TouchEvent) => void
>;

export function isSwipeRight({ start, prev, next, ...test }: GestureTest): boolean {
  return (
    next.clientX >= prev.clientX &&
    next.clientX - start.clientX >= test.threshold &&
    staysOnCourse(next.clientX - start.clientX, next.clientY - start.clientY, test.tangentMargin)
  );
}

export function isSwipeLeft({ start, prev, next, ...test }: GestureTest): boolean {
  return (
    next.clientX <= prev.clientX &&
    start.clientX - next.clientX >= test.threshold &&
    staysOnCourse(next.clientX - start.clientX, next.clientY - start.clientY, test.tangentMargin)
  );
}

export function staysOnCourse(way: number, drift: number, tangentMargin: number): boolean {
  return Math.abs(drift) <= Math.abs(way) * tangentMargin;
}

/** Nothing while more than one finger is down. */
export function touchPoint(event: TouchEvent): TouchPoint | undefined {
  return event.touches.length === 1 ? event.touches[0] : undefined;
}

interface GestureOptions {
  onGesture: () => void;
  isValid: (test: GestureTest) => boolean;
  tangentMargin?: number;
  threshold?: number;
  /** False where the style `touch-action` keeps the browser from moving the page. */
  preventsScrolling?: boolean;
}

/** Handlers for one kind of gesture. Each single move has to fit it, and all of them its length. */
export function createGestureHandlers({
  onGesture,
  isValid,
  tangentMargin = 0.7,
  threshold = 10,
  preventsScrolling = true,
}: GestureOptions): GestureHandlers {
  let gesture: { start: TouchPoint; prev: TouchPoint } | undefined;

  return {
    touchstart(event) {
      const start = touchPoint(event);
      gesture = start && { start, prev: start };
      // Lets a test that keeps a state of its own begin anew.
      if (start) isValid({ start, prev: start, next: start, tangentMargin, threshold: 0, event });
    },
    touchmove(event) {
      const next = touchPoint(event);
      if (gesture && next && isValid({ ...gesture, next, tangentMargin, threshold: 0, event })) {
        if (preventsScrolling) event.preventDefault();
        gesture.prev = next;
      } else {
        gesture = undefined;
      }
    },
    touchend(event) {
      const finished = gesture;
      gesture = undefined;
      if (finished && isValid({ ...finished, next: finished.prev, tangentMargin, threshold, event })) {
        onGesture();
      }
    },
    touchcancel() {
      gesture = undefined;
    },
  };
}
