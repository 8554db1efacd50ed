/*
 * Draws a magnifying glass with a plus sign in its lens.
 */
import { createIcon } from "./create_icon";

export const Zoom = createIcon(
  <>
    <circle cx={10.5} cy={10.5} r={7} />
    <path d="M16 16l5 5M10.5 7.7v5.6M7.7 10.5h5.6" />
  </>,
);
