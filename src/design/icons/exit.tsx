/*
 * Draws an arrow leaving a frame by its open side; it is directional.
 */
import { createIcon } from "./create_icon";

export const Exit = createIcon(
  <path d="M14 4H6.5A2.5 2.5 0 0 0 4 6.5v11A2.5 2.5 0 0 0 6.5 20H14M10 12h10.5M16.5 7.5L21 12l-4.5 4.5" />,
  { isDirectional: true },
);
