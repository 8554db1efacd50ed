import { useRef, type PointerEvent } from "react";

/** As long as phones take it themselves. */
const HOLD_MS = 500;
/** A finger that moves further scrolls. */
const TOLERANCE = 25;

/** A finger that stays. The click that would follow it is left out. */
export function useLongPress(onLongPress: (() => void) | undefined) {
  const hold = useRef<{ x: number; y: number; timer: ReturnType<typeof setTimeout> }>(undefined);
  const wasHeld = useRef(false);
  if (!onLongPress) return {};
  const end = () => {
    clearTimeout(hold.current?.timer);
    hold.current = undefined;
  };
  return {
    onPointerDown: ({ pointerType, clientX, clientY, currentTarget, target }: PointerEvent) => {
      wasHeld.current = false;
      // What it has opened above the page is heard here, too.
      if (pointerType !== "touch" || !currentTarget.contains(target as Node)) return;
      const timer = setTimeout(() => {
        wasHeld.current = true;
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
    onClickCapture: (event: React.MouseEvent) => {
      if (!wasHeld.current) return;
      wasHeld.current = false;
      event.preventDefault();
      event.stopPropagation();
    },
    // Phones would offer to copy the words.
    onContextMenu: (event: React.MouseEvent) => {
      if (hold.current || wasHeld.current) event.preventDefault();
    },
  };
}
