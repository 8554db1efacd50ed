/*
 * Fills a speech bubble; the inherited line stays on and rounds its corners.
 */
import { createIcon } from "./create_icon";

export const CommentFill = createIcon(
  <path
    fill="currentColor"
    d="M5.5 4h13A2.5 2.5 0 0 1 21 6.5v8a2.5 2.5 0 0 1-2.5 2.5h-7L6.5 21v-4h-1A2.5 2.5 0 0 1 3 14.5v-8A2.5 2.5 0 0 1 5.5 4z"
  />,
);
