/*
 * Draws a note with two lines of text, its outline left open at the lower right to make room for a
 * solid lock.
 */
import { createIcon, solid } from "./create_icon";

export const PrivateNote = createIcon(
  <>
    <path d="M10 20.5H6A2.5 2.5 0 0 1 3.5 18V6A2.5 2.5 0 0 1 6 3.5h8.5A2.5 2.5 0 0 1 17 6v3" />
    <path d="M7.5 8.5H13M7.5 12.5h2.5" />
    <path d="M15 16v-1.3a2.2 2.2 0 0 1 4.4 0V16" />
    <rect {...solid} x={12.7} y={15.3} width={9} height={6.7} rx={1.8} />
  </>,
);
