/*
 * Draws most of a circle, with a filled arrowhead at its open end.
 */
import { createIcon } from "./create_icon";

export const Refresh = createIcon(
  <>
    <path d="M20 12a8 8 0 1 1-2.5-5.8" />
    <path fill="currentColor" d="M20 3.5v4.5h-4.5z" />
  </>,
);
