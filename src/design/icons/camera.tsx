/*
 * Draws a camera in outline, raised in the middle, around a solid lens.
 */
import { createIcon, solid } from "./create_icon";

export const Camera = createIcon(
  <>
    <path d="M5.5 7.5h2L9.3 4.5h5.4l1.8 3h2A2.5 2.5 0 0 1 21 10v7a2.5 2.5 0 0 1-2.5 2.5h-13A2.5 2.5 0 0 1 3 17v-7a2.5 2.5 0 0 1 2.5-2.5z" />
    <circle {...solid} cx={12} cy={13.3} r={3.3} />
  </>,
);
