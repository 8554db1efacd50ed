/*
 * Draws a question mark in a circle; its dot is solid, its hook a line.
 */
import { createIcon, solid } from "./create_icon";

export const Help = createIcon(
  <>
    <circle cx={12} cy={12} r={9} />
    <path d="M9.3 9.5a2.8 2.8 0 1 1 4.3 2.4c-1 .6-1.6 1.1-1.6 2" />
    <circle {...solid} cx={12} cy={17} r={1.3} />
  </>,
);
