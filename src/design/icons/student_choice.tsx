/*
 * Draws a square, a circle and a triangle in outline; the fourth place has a solid square with a
 * tick in --cut, thinner than the usual 2.
 */
import { createIcon, solid } from "./create_icon";

export const StudentChoice = createIcon(
  <>
    <rect x={3.5} y={3.5} width={6.5} height={6.5} rx={1.5} />
    <circle cx={17.2} cy={6.8} r={3.3} />
    <path d="M6.8 14l3.4 6.2H3.4z" />
    <rect {...solid} x={13} y={13} width={8.5} height={8.5} rx={2.2} />
    <path stroke="var(--cut, #fff)" strokeWidth={1.8} d="M15.3 17.4l1.4 1.4 2.6-2.9" />
  </>,
);
