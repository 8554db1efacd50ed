/*
 * Draws a folder in outline, with a tab at the upper left and a line across.
 */
import { createIcon } from "./create_icon";

export const Folder = createIcon(
  <>
    <path d="M3 17.5v-11A2.5 2.5 0 0 1 5.5 4h3.2c.6 0 1.2.2 1.6.7L12 6.5h6.5A2.5 2.5 0 0 1 21 9v8.5a2.5 2.5 0 0 1-2.5 2.5h-13A2.5 2.5 0 0 1 3 17.5z" />
    <path d="M3 10.5h18" />
  </>,
);
