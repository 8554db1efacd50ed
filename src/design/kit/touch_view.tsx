import { useRef, type PointerEvent } from "react";
import { MeasuredView, type MeasuredViewProps } from "../layout/measured_view";
import { View } from "../layout/view";

/** One finger's way: from `x0`, `y0` on the page it has moved by `dx`, `dy`, now at `vx`, `vy` pixels a millisecond. */
export interface Gesture {
  x0: number;
  y0: number;
  moveX: number;
  moveY: number;
  dx: number;
  dy: number;
  vx: number;
  vy: number;
  numberActiveTouches: number;
}

type Handler = (event: PointerEvent<HTMLDivElement>, gesture: Gesture) => void;

interface TouchViewProps extends Omit<
  MeasuredViewProps,
  "onTouchStart" | "onTouchMove" | "onTouchEnd" | "onTouchCancel"
> {
  onTouchStart: Handler;
  onTouchMove: Handler;
  /** `isComplete` is false when something else took the gesture over and there is no `onTouchCancel`. */
  onTouchEnd: (event: PointerEvent<HTMLDivElement>, gesture: Gesture, isComplete: boolean) => void;
  onTouchCancel?: Handler;
}

/** Takes every press, by finger, pen or mouse, and follows it wherever it goes. */
export function TouchView({
  onTouchStart,
  onTouchMove,
  onTouchEnd,
  onTouchCancel,
  onMeasure,
  style,
  children,
  ...props
}: TouchViewProps) {
  const touches = useRef(new Set<number>());
  const current = useRef<{ pointerId: number; time: number; gesture: Gesture }>(undefined);

  /** The gesture as it is now, if the event belongs to it. */
  const follow = ({ pointerId, pageX, pageY, timeStamp }: PointerEvent): Gesture | undefined => {
    if (current.current?.pointerId !== pointerId) return undefined;
    const { gesture, time } = current.current;
    const elapsed = timeStamp - time;
    const next = {
      ...gesture,
      moveX: pageX,
      moveY: pageY,
      dx: pageX - gesture.x0,
      dy: pageY - gesture.y0,
      vx: elapsed ? (pageX - gesture.moveX) / elapsed : gesture.vx,
      vy: elapsed ? (pageY - gesture.moveY) / elapsed : gesture.vy,
      numberActiveTouches: touches.current.size,
    };
    current.current = { pointerId, time: timeStamp, gesture: next };
    return next;
  };

  const handlers = {
    onPointerDown(event: PointerEvent<HTMLDivElement>) {
      if (event.button !== 0) return;
      touches.current.add(event.pointerId);
      if (current.current) return;
      event.currentTarget.setPointerCapture(event.pointerId);
      const { pageX, pageY, pointerId, timeStamp } = event;
      const still = { dx: 0, dy: 0, vx: 0, vy: 0, numberActiveTouches: 1 };
      const gesture = { x0: pageX, y0: pageY, moveX: pageX, moveY: pageY, ...still };
      current.current = { pointerId, time: timeStamp, gesture };
      onTouchStart(event, gesture);
    },
    onPointerMove(event: PointerEvent<HTMLDivElement>) {
      const gesture = follow(event);
      if (gesture) onTouchMove(event, gesture);
    },
    onPointerUp(event: PointerEvent<HTMLDivElement>) {
      touches.current.delete(event.pointerId);
      const gesture = follow(event);
      if (!gesture) return;
      current.current = undefined;
      onTouchEnd(event, gesture, true);
    },
    onPointerCancel(event: PointerEvent<HTMLDivElement>) {
      touches.current.delete(event.pointerId);
      const gesture = current.current?.gesture;
      if (!gesture || current.current?.pointerId !== event.pointerId) return;
      current.current = undefined;
      if (onTouchCancel) onTouchCancel(event, gesture);
      else onTouchEnd(event, gesture, false);
    },
  };

  // For those who look at presses from further out.
  const mark = { "data-touch-view": "" };
  const ownStyle = [{ touchAction: "none", userSelect: "none" } as const, style];
  if (onMeasure || typeof children === "function") {
    return (
      <MeasuredView {...props} {...handlers} {...mark} style={ownStyle} onMeasure={onMeasure}>
        {children}
      </MeasuredView>
    );
  }
  return (
    <View {...props} {...handlers} {...mark} style={ownStyle}>
      {children}
    </View>
  );
}
