/*
 * Draws a triangle with cut corners, parted by three inner lines.
 */
import { createIcon } from "./create_icon";

export const GoogleDrive = createIcon(
  <>
    <path d="M9 4h6l6 10.5-3 5.5H6l-3-5.5z" />
    <path d="M9 4l6 10.5h6M15 4L6 20M3 14.5h6" />
  </>,
);
