/*
 * Draws an arrow that bends back to the right; it is directional.
 */
import { createIcon } from "./create_icon";

export const Redo = createIcon(
  <>
    <path d="M15.5 4.5l4.7 4.7-4.7 4.7" />
    <path d="M19.5 9.2H9.7a5.4 5.4 0 0 0 0 10.8H14" />
  </>,
  { isDirectional: true },
);
