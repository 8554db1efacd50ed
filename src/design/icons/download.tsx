/*
 * Draws an arrow that points down into an open tray.
 */
import { createIcon } from "./create_icon";

export const Download = createIcon(
  <>
    <path d="M12 4v11.5M7 10.7L12 15.7l5-5" />
    <path d="M3.5 15v2.5a3 3 0 0 0 3 3h11a3 3 0 0 0 3-3V15" />
  </>,
);
