/*
 * Draws a rounded triangle in outline around an exclamation mark, whose dot is solid.
 */
import { createIcon, solid } from "./create_icon";

export const Warning = createIcon(
  <>
    <path d="M10.3 4.4a2 2 0 0 1 3.4 0l7 12.1a2 2 0 0 1-1.7 3H5a2 2 0 0 1-1.7-3z" />
    <path d="M12 9v4" />
    <circle {...solid} cx={12} cy={16.2} r={1.3} />
  </>,
);
