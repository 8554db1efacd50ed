/*
 * Draws three solid dots in a column, their centres 7 apart.
 */
import { createIcon, solid } from "./create_icon";

export const MoreVertical = createIcon(
  <>
    <circle {...solid} cx={12} cy={5} r={2} />
    <circle {...solid} cx={12} cy={12} r={2} />
    <circle {...solid} cx={12} cy={19} r={2} />
  </>,
);
