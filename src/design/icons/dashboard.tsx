/*
 * Draws a board of tiles, one of them solid, with two lines under the left tile.
 */
import { createIcon, solid } from "./create_icon";

export const Dashboard = createIcon(
  <>
    <rect x={3.5} y={3.5} width={7} height={9} rx={1.8} />
    <rect {...solid} x={13} y={2.5} width={8.5} height={6.5} rx={2} />
    <rect x={14} y={12} width={6.5} height={8.5} rx={1.8} />
    <path d="M3.5 16h7M3.5 20h7" />
  </>,
);
