/*
 * Draws the four corners of a frame around a code. Solid squares take three places of a two by two
 * grid, and a dot the fourth.
 */
import { createIcon, solid } from "./create_icon";

export const Scan = createIcon(
  <>
    <path d="M3.5 8V5.5a2 2 0 0 1 2-2H8M16 3.5h2.5a2 2 0 0 1 2 2V8M20.5 16v2.5a2 2 0 0 1-2 2H16M8 20.5H5.5a2 2 0 0 1-2-2V16" />
    <rect {...solid} x={7.5} y={7.5} width={3.7} height={3.7} rx=".8" />
    <rect {...solid} x={12.8} y={7.5} width={3.7} height={3.7} rx=".8" />
    <rect {...solid} x={7.5} y={12.8} width={3.7} height={3.7} rx=".8" />
    <circle {...solid} cx={14.7} cy={14.7} r={1.3} />
  </>,
);
