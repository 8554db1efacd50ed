import type { SyntheticEvent } from "react";

const stop = (event: SyntheticEvent) => event.stopPropagation();

/** Presses in an overlay are none on the card or button around the component that opened it. */
export const pressBoundary = {
  onClick: stop,
  onMouseDown: stop,
  onMouseOver: stop,
  onPointerDown: stop,
  onTouchStart: stop,
  onTouchEnd: stop,
};
