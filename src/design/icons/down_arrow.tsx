/*
 * Draws a chevron in --textPrimary, whatever the text colour; 24 × .58333 is 14, and the shift by
 * -2 centres it in a height of 10.
 */
import { createIcon } from "./create_icon";

export const DownArrow = createIcon(
  <g stroke="var(--textPrimary)" transform="translate(0 -2) scale(.58333)">
    <path d="M5.5 9l6.5 6.5L18.5 9" />
  </g>,
  { viewBox: "0 0 14 10" },
);
