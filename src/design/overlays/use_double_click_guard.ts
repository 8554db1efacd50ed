import { useState } from "react";

/** Slower presses are meant. */
const DOUBLE_CLICK_MS = 500;

/** Tablets count each tap as a first one. */
const SAME_PLACE_PX = 40;

export const lastPress = { x: NaN, y: NaN, isTouch: false };
globalThis.window?.addEventListener(
  "pointerdown",
  ({ clientX: x, clientY: y, pointerType }) =>
    Object.assign(lastPress, { x, y, isTouch: pointerType === "touch" }),
  true,
);

/**
 * Many people double-click whatever they mean to press. What the first click has opened asks this about the second one,
 * which comes at the same place and means nothing more.
 */
export function useDoubleClickGuard(): (event: Event, opener?: Element | null) => boolean {
  const [opening] = useState(() => ({ ...lastPress, time: performance.now() }));
  return (event, opener) => {
    if (!(event instanceof MouseEvent) || event.timeStamp - opening.time > DOUBLE_CLICK_MS) return false;
    if (!opener) {
      const isInPlace = Math.hypot(event.clientX - opening.x, event.clientY - opening.y) < SAME_PLACE_PX;
      return event.detail > 1 || (lastPress.isTouch && isInPlace);
    }
    // Menus close as soon as a button goes down, when browsers haven't counted the click yet.
    return isInside(event, opener);
  };
}

export function isInside({ clientX, clientY }: MouseEvent, element: Element): boolean {
  const { left, right, top, bottom } = element.getBoundingClientRect();
  return clientX >= left && clientX <= right && clientY >= top && clientY <= bottom;
}
