/*
 * Draws an "i" in a circle, with a solid dot above its stem.
 */
import { createIcon, solid } from "./create_icon";

export const Info = createIcon(
  <>
    <circle cx={12} cy={12} r={9} />
    <path d="M12 11.5v5" />
    <circle {...solid} cx={12} cy={7.7} r={1.3} />
  </>,
);
