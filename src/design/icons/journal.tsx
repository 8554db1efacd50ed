/*
 * Draws a book with a line for its spine and a solid, notched bookmark.
 */
import { createIcon, solid } from "./create_icon";

export const Journal = createIcon(
  <>
    <rect x={4.5} y={3} width={15} height={18} rx={2.5} />
    <path d="M8.5 3v18" />
    <path {...solid} d="M12 3h4.5v7.2L14.25 8.3 12 10.2z" />
  </>,
);
