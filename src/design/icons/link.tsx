/*
 * Draws two open chain links on a slant, with a short bar between them.
 */
import { createIcon } from "./create_icon";

export const Link = createIcon(
  <>
    <path d="M10 14l4-4" />
    <path d="M11.5 7.5l2.3-2.3a3.8 3.8 0 0 1 5.4 5.4L16.8 13M12.5 16.5l-2.3 2.3a3.8 3.8 0 0 1-5.4-5.4L7.2 11" />
  </>,
);
