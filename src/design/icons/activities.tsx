/*
 * A light bulb: an outlined dome above a separate solid base.
 */
import { createIcon, solid } from "./create_icon";

export const Activities = createIcon(
  <>
    <path d="M9 16.5c-2-1.2-3.3-3.2-3.3-5.6a6.3 6.3 0 0 1 12.6 0c0 2.4-1.3 4.4-3.3 5.6z" />
    <rect {...solid} x={8.5} y={18.6} width={7} height={3} rx={1.5} />
  </>,
);
