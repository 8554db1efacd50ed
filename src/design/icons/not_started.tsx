/*
 * Draws a dash in a circle, where others have a tick.
 */
import { createIcon } from "./create_icon";

export const NotStarted = createIcon(
  <>
    <circle cx={12} cy={12} r={9} />
    <path d="M8.5 12h7" />
  </>,
);
