/*
 * Draws an upright phone with a solid button near its bottom.
 */
import { createIcon, solid } from "./create_icon";

export const Device = createIcon(
  <>
    <rect x={6.5} y={2.5} width={11} height={19} rx={2.5} />
    <circle {...solid} cx={12} cy={17.8} r={1.4} />
  </>,
);
