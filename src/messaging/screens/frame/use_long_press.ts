import { useRef, type PointerEvent } from "react";

/** As long as phones take it themselves. */
const HOLD_MS = 500;
/** A finger that moves further scrolls. */
const TOLERANCE = 25;
/** How long after the finger has left its click may still come. */
const CLICK_MS = 400;

/** A finger that stays. The click that would follow it is left out. */
export function useLongPress(onLongPress: (() => void) | undefined) {
  const hold = useRef<{ x: number; y: number; timer: ReturnType<typeof setTimeout> }>(undefined);
  if (!onLongPress) return {};
  const end = () => {
    clearTimeout(hold.current?.timer);
    hold.current = undefined;
  };
  return {
    onPointerDown: ({ pointerType, clientX, clientY, currentTarget, target }: PointerEvent) => {
      // What it has opened above the page is heard here, too.
      if (pointerType !== "touch" || !currentTarget.contains(target as Node)) return;
      const timer = setTimeout(() => {
        ignoreClickOfTouch();
        onLongPress();
      }, HOLD_MS);
      hold.current = { x: clientX, y: clientY, timer };
    },
    onPointerMove: ({ clientX, clientY }: PointerEvent) => {
      const { x = clientX, y = clientY } = hold.current ?? {};
      if (Math.hypot(clientX - x, clientY - y) > TOLERANCE) end();
    },
    onPointerUp: end,
    onPointerCancel: end,
    // Phones would offer to copy the words.
    onContextMenu: (event: React.MouseEvent) => {
      if (hold.current) event.preventDefault();
    },
  };
}

/** It falls on whatever lies under the finger by then: an entry of the menu that the hold has opened. */
function ignoreClickOfTouch(): void {
  const touch = new AbortController();
  const options = { capture: true, signal: touch.signal };
  const ignore = (event: Event) => {
    event.preventDefault();
    event.stopPropagation();
  };
  window.addEventListener("click", ignore, options);
  window.addEventListener("contextmenu", ignore, options);
  window.addEventListener("pointerup", () => setTimeout(() => touch.abort(), CLICK_MS), options);
  window.addEventListener("pointerdown", () => touch.abort(), options);
}
