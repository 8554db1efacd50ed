/*
 * Draws a telephone receiver as one closed outline, without a fill.
 */
import { createIcon } from "./create_icon";

export const Phone = createIcon(
  <path d="M6 3.5h2.5L10.5 8 8.3 9.7a12 12 0 0 0 6 6L16 13.5l4.5 2V18a2.5 2.5 0 0 1-2.7 2.5C10.5 20 4 13.5 3.5 6.2A2.5 2.5 0 0 1 6 3.5z" />,
);
