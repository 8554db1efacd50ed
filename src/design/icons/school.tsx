/*
 * Draws a building with a solid door and a flag on its roof.
 */
import { createIcon, solid } from "./create_icon";

export const School = createIcon(
  <>
    <path d="M4 20.5v-9.3L12 5l8 6.2v9.3z" />
    <path {...solid} d="M9.5 20.5V16a2.5 2.5 0 0 1 5 0v4.5z" />
    <path d="M12 5V2.5h3.5" />
  </>,
);
