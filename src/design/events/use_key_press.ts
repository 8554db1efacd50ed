import { useEffect, useEffectEvent } from "react";
import { WebEvents } from "./web_events";

/** Hears the key wherever the focus is, while the component is there. */
export function useKeyPress(key: string, handler?: (event: KeyboardEvent) => void): void {
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (event.key === key) handler?.(event);
  });
  useEffect(() => {
    const listener = (event: KeyboardEvent) => onKeyDown(event);
    WebEvents.addListener("keydown", listener);
    return () => WebEvents.removeListener("keydown", listener);
  }, []);
}
