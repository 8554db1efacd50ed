import { useState } from "react";

/** Slower presses are meant. */
const DOUBLE_CLICK_MS = 500;

/**
 * Many people double-click whatever they mean to press. What the first click has opened asks this about the second one,
 * which comes at the same place and means nothing more.
 */
export function useDoubleClickGuard(): (event: Event, opener?: Element | null) => boolean {
  const [openedAt] = useState(() => performance.now());
  return (event, opener) => {
    if (!(event instanceof MouseEvent) || event.timeStamp - openedAt > DOUBLE_CLICK_MS) return false;
    if (!opener) return event.detail > 1;
    // Menus close as soon as a button goes down, when browsers haven't counted the click yet.
    return isInside(event, opener);
  };
}

export function isInside({ clientX, clientY }: MouseEvent, element: Element): boolean {
  const { left, right, top, bottom } = element.getBoundingClientRect();
  return clientX >= left && clientX <= right && clientY >= top && clientY <= bottom;
}
