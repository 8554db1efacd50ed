/*
 * Draws four corners of a frame; scale and viewBox agree, as 24 × 1.16667 is 28.
 */
import { createIcon } from "./create_icon";

export const Expand = createIcon(
  <g transform="translate(1 1) scale(1.16667)">
    <path d="M4 9V6a2 2 0 0 1 2-2h3M15 4h3a2 2 0 0 1 2 2v3M20 15v3a2 2 0 0 1-2 2h-3M9 20H6a2 2 0 0 1-2-2v-3" />
  </g>,
  { viewBox: "1 1 28 28" },
);
