/*
 * Draws a globe with its equator and two curved meridians.
 */
import { createIcon } from "./create_icon";

export const Language = createIcon(
  <>
    <circle cx={12} cy={12} r={9} />
    <path d="M3 12h18M12 3c-5 5-5 13 0 18M12 3c5 5 5 13 0 18" />
  </>,
);
