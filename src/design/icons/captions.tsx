/*
 * Draws a screen holding two open curves, shaped like the letter C.
 */
import { createIcon } from "./create_icon";

export const Captions = createIcon(
  <>
    <rect x={3} y={5} width={18} height={14} rx={2.5} />
    <path d="M10.5 10.5a2 2 0 1 0 0 3M17 10.5a2 2 0 1 0 0 3" />
  </>,
);
