/*
 * Draws an arrow that rises out of an open tray.
 */
import { createIcon } from "./create_icon";

export const Upload = createIcon(
  <>
    <path d="M12 15.5V4M7 8.7L12 3.7l5 5" />
    <path d="M3.5 15v2.5a3 3 0 0 0 3 3h11a3 3 0 0 0 3-3V15" />
  </>,
);
