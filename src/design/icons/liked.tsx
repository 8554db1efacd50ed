/*
 * Fills a heart; the inherited line makes it slightly larger than its path.
 */
import { createIcon } from "./create_icon";

export const Liked = createIcon(
  <path
    fill="currentColor"
    d="M12 20C6.5 16.7 3.5 13.2 3.5 9.4A4.7 4.7 0 0 1 12 6.7a4.7 4.7 0 0 1 8.5 2.7c0 3.8-3 7.3-8.5 10.6z"
  />,
);
