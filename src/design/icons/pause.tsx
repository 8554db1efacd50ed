/*
 * Draws two solid bars, set evenly to both sides of the middle.
 */
import { createIcon, solid } from "./create_icon";

export const Pause = createIcon(
  <>
    <rect {...solid} x={6} y={4.5} width={4.5} height={15} rx={1.3} />
    <rect {...solid} x={13.5} y={4.5} width={4.5} height={15} rx={1.3} />
  </>,
);
