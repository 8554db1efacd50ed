/*
 * Draws three solid dots in a row, their centres 7 apart.
 */
import { createIcon, solid } from "./create_icon";

export const More = createIcon(
  <>
    <circle {...solid} cx={5} cy={12} r={2} />
    <circle {...solid} cx={12} cy={12} r={2} />
    <circle {...solid} cx={19} cy={12} r={2} />
  </>,
);
