import { useEffect, useLayoutEffect, useRef, useState, type ReactNode } from "react";
import type { StyleProp } from "../layout/style_sheet";
import { View } from "../layout/view";

interface TouchTrackerProps {
  /** How far around it a press counts as being over it. */
  hitSlopLeft?: number;
  hitSlopRight?: number;
  hitSlopTop?: number;
  hitSlopBottom?: number;
  /** Another value makes it measure its place again. */
  dimensions?: unknown;
  style?: StyleProp;
  /** `isTouched`: a press is over it; `isTouchTarget`: the press began in it. */
  children: (isTouched: boolean, isTouchTarget: boolean) => ReactNode;
}

const UNTOUCHED = { isTouched: false, isTouchTarget: false };

/** Lets tools step aside while someone draws under them. Presses on its empty parts go to what lies below. */
export function TouchTracker({
  hitSlopLeft = 0,
  hitSlopRight = 0,
  hitSlopTop = 0,
  hitSlopBottom = 0,
  dimensions,
  style,
  children,
}: TouchTrackerProps) {
  const element = useRef<HTMLDivElement>(null);
  const box = useRef<DOMRect>(undefined);
  const [{ isTouched, isTouchTarget }, setTouch] = useState(UNTOUCHED);

  // Not on every change: it keeps its place while it steps aside.
  useLayoutEffect(() => {
    const measure = () => {
      box.current = element.current!.getBoundingClientRect();
    };
    measure();
    addEventListener("resize", measure);
    return () => removeEventListener("resize", measure);
  }, [dimensions]);

  useEffect(() => {
    const isOver = ({ clientX, clientY }: PointerEvent) => {
      const { left, right, top, bottom } = box.current!;
      return (
        clientX > left - hitSlopLeft &&
        clientX < right + hitSlopRight &&
        clientY > top - hitSlopTop &&
        clientY < bottom + hitSlopBottom
      );
    };
    const update = (next: typeof UNTOUCHED) =>
      setTouch((last) =>
        last.isTouched === next.isTouched && last.isTouchTarget === next.isTouchTarget ? last : next,
      );

    const onDown = (event: PointerEvent) => {
      if (!event.isPrimary) return;
      update({ isTouched: isOver(event), isTouchTarget: element.current!.contains(event.target as Node) });
    };
    const onMove = (event: PointerEvent) => {
      if (!event.isPrimary) return;
      const next = event.buttons > 0 && isOver(event);
      setTouch((last) => (last.isTouched === next ? last : { ...last, isTouched: next }));
    };
    const onEnd = (event: PointerEvent) => event.isPrimary && update(UNTOUCHED);

    const listeners = { pointerdown: onDown, pointermove: onMove, pointerup: onEnd, pointercancel: onEnd };
    const entries = Object.entries(listeners) as [keyof typeof listeners, typeof onDown][];
    for (const [name, listener] of entries) addEventListener(name, listener, true);
    return () => {
      for (const [name, listener] of entries) removeEventListener(name, listener, true);
    };
  }, [hitSlopLeft, hitSlopRight, hitSlopTop, hitSlopBottom]);

  return (
    <View ref={element} style={style} pointerEvents="box-none">
      {children(isTouched, isTouchTarget)}
    </View>
  );
}
