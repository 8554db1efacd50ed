/*
 * Draws a filled loudspeaker with two sound waves to its right.
 */
import { createIcon } from "./create_icon";

export const Volume = createIcon(
  <>
    <path fill="currentColor" d="M4 9.5h3L12 5.5v13L7 14.5H4z" />
    <path d="M15.5 9a4.5 4.5 0 0 1 0 6M18.2 6a9 9 0 0 1 0 12" />
  </>,
);
