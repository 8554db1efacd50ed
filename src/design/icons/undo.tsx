/*
 * Draws an arrow that bends back to the left; it is directional.
 */
import { createIcon } from "./create_icon";

export const Undo = createIcon(
  <>
    <path d="M8.5 4.5L3.8 9.2l4.7 4.7" />
    <path d="M4.5 9.2h9.8a5.4 5.4 0 0 1 0 10.8H10" />
  </>,
  { isDirectional: true },
);
