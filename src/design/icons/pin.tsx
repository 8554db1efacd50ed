/*
 * Draws a pin with a filled head and a line for its needle.
 */
import { createIcon } from "./create_icon";

export const Pin = createIcon(
  <>
    <path fill="currentColor" d="M9 3.5h6l-.7 5.3 3.2 3.7h-11l3.2-3.7z" />
    <path d="M12 13v8" />
  </>,
);
