/*
 * Draws a beetle: solid body, an arc for its head and six legs as lines.
 */
import { createIcon, solid } from "./create_icon";

export const Bug = createIcon(
  <>
    <path {...solid} d="M8 8.5h8a1 1 0 0 1 1 1V14a5 5 0 0 1-10 0V9.5a1 1 0 0 1 1-1z" />
    <path d="M9 6.5a3 3 0 0 1 6 0M7 12H3M17 12h4M7.5 15.5L4 18.5M16.5 15.5l3.5 3M7 9.5L4 6.5M17 9.5l3-3" />
  </>,
);
