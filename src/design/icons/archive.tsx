/*
 * A box with a solid lid and a short line below it.
 */
import { createIcon, solid } from "./create_icon";

export const Archive = createIcon(
  <>
    <rect {...solid} x={3} y={4} width={18} height={5} rx={1.5} />
    <path d="M5 9v8.5A2.5 2.5 0 0 0 7.5 20h9a2.5 2.5 0 0 0 2.5-2.5V9M10 13h4" />
  </>,
);
