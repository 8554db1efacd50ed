/*
 * Draws a filled loudspeaker with a cross where the waves would be.
 */
import { createIcon } from "./create_icon";

export const VolumeOff = createIcon(
  <>
    <path fill="currentColor" d="M4 9.5h3L12 5.5v13L7 14.5H4z" />
    <path d="M16 9.5l5 5M21 9.5l-5 5" />
  </>,
);
