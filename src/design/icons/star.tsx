/*
 * Fills a star of five points, its tips rounded by the inherited line.
 */
import { createIcon } from "./create_icon";

export const Star = createIcon(
  <path fill="currentColor" d="M12 4l2.4 5.1 5.6.7-4.1 3.8 1.1 5.5-5-2.7-5 2.7 1.1-5.5L4 9.8l5.6-.7z" />,
);
