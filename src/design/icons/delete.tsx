/*
 * Draws a bin with two grooves; only the handle on its lid is solid.
 */
import { createIcon, solid } from "./create_icon";

export const Delete = createIcon(
  <>
    <path d="M4 6.5h16" />
    <path {...solid} d="M8.8 5.5V4.7A1.7 1.7 0 0 1 10.5 3h3a1.7 1.7 0 0 1 1.7 1.7v.8z" />
    <path d="M5.8 6.5l.8 12a2.2 2.2 0 0 0 2.2 2h6.4a2.2 2.2 0 0 0 2.2-2l.8-12M10 11v5.3M14 11v5.3" />
  </>,
);
