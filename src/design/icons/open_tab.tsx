/*
 * Draws an arrow leaving a frame through its open upper corner; it is directional.
 */
import { createIcon } from "./create_icon";

export const OpenTab = createIcon(
  <path d="M14 4h6v6M20 4l-8.5 8.5M18 14v3.5a2.5 2.5 0 0 1-2.5 2.5h-9A2.5 2.5 0 0 1 4 17.5v-9A2.5 2.5 0 0 1 6.5 6H10" />,
  { isDirectional: true },
);
