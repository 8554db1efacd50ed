/*
 * Draws three lines with solid bullets; it is directional because the bullets belong where a line
 * of text starts.
 */
import { createIcon, solid } from "./create_icon";

export const List = createIcon(
  <>
    <path d="M9 6h11.5M9 12h11.5M9 18h11.5" />
    <circle {...solid} cx={4.5} cy={6} r={1.6} />
    <circle {...solid} cx={4.5} cy={12} r={1.6} />
    <circle {...solid} cx={4.5} cy={18} r={1.6} />
  </>,
  { isDirectional: true },
);
