/*
 * Draws a filled sheet, with two edges of another behind it.
 */
import { createIcon } from "./create_icon";

export const Pages = createIcon(
  <>
    <path d="M16.5 20.5H6A2.5 2.5 0 0 1 3.5 18V7.5" />
    <rect fill="currentColor" x={8} y={3.5} width={12.5} height={12.5} rx={1.8} />
  </>,
);
