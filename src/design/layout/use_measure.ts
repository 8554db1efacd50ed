import { useEffectEvent, useLayoutEffect, useRef, type RefObject } from "react";

/** Place in the parent, size, and place on the page, in pixels. */
export interface MeasuredDimensions {
  x: number;
  y: number;
  width: number;
  height: number;
  pageX: number;
  pageY: number;
}

function measure(element: HTMLElement): MeasuredDimensions {
  const box = element.getBoundingClientRect();
  const parent = element.parentElement?.getBoundingClientRect();
  return {
    x: box.left - (parent?.left ?? 0),
    y: box.top - (parent?.top ?? 0),
    width: box.width,
    height: box.height,
    pageX: box.left + scrollX,
    pageY: box.top + scrollY,
  };
}

/** Calls once for a burst of changes, when the window has kept its size for a moment. */
function onWindowResize(handler: () => void): () => void {
  let timer: ReturnType<typeof setTimeout>;
  const wait = () => {
    clearTimeout(timer);
    timer = setTimeout(handler, 100);
  };
  addEventListener("resize", wait);
  return () => {
    clearTimeout(timer);
    removeEventListener("resize", wait);
  };
}

/** Reports the element's box when it first has one, and whenever it has another. */
export function useMeasure(
  element: RefObject<HTMLElement | null>,
  onMeasure: (dimensions: MeasuredDimensions) => void,
): void {
  const last = useRef<MeasuredDimensions>(undefined);
  const update = useEffectEvent(() => {
    if (!element.current) return;
    const dimensions = measure(element.current);
    if (JSON.stringify(dimensions) === JSON.stringify(last.current)) return;
    last.current = dimensions;
    onMeasure(dimensions);
  });
  // A box may move without changing its size, which no observer reports.
  useLayoutEffect(() => update());
  useLayoutEffect(() => {
    const observer = new ResizeObserver(() => update());
    observer.observe(element.current!);
    const stopListening = onWindowResize(() => update());
    return () => {
      observer.disconnect();
      stopListening();
    };
  }, [element]);
}
