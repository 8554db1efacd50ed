import { useLayoutEffect, useState } from "react";

/** The element's width as it is drawn; 0 when it has none, or is gone. */
export function useResize(element: HTMLElement | null | undefined): { width: number } {
  const [width, setWidth] = useState(() => element?.offsetWidth ?? 0);
  useLayoutEffect(() => {
    const measure = () => setWidth(element?.offsetWidth ?? 0);
    measure();
    if (!element) return;
    const observer = new ResizeObserver(measure);
    observer.observe(element);
    return () => observer.disconnect();
  }, [element]);
  return { width };
}
