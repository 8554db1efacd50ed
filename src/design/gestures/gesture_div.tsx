import { useEffect, useRef, type ComponentProps } from "react";
import type { GestureHandlers } from "./touch_gestures";

interface GestureDivProps extends ComponentProps<"div"> {
  /** Keep the list from one drawing to the next: a new one begins without the finger's way so far. */
  gestures: readonly GestureHandlers[];
  options?: AddEventListenerOptions;
}

export function GestureDiv({ gestures, options, ...props }: GestureDivProps) {
  const area = useRef<HTMLDivElement>(null);
  const { capture, once, signal, passive = false } = options ?? {};

  useEffect(() => {
    const element = area.current!;
    // React listens passively, and then the page would scroll along.
    const listening = { capture, once, signal, passive };
    const listeners = gestures.flatMap((handlers) => Object.entries(handlers));
    for (const [name, handler] of listeners) {
      element.addEventListener(name as keyof GestureHandlers, handler, listening);
    }
    return () => {
      for (const [name, handler] of listeners) {
        element.removeEventListener(name as keyof GestureHandlers, handler, listening);
      }
    };
  }, [gestures, capture, once, signal, passive]);

  return <div {...props} ref={area} />;
}
