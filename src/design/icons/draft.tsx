/*
 * Draws a tick in a circle whose right half is whole and left half dashed.
 */
import { createIcon } from "./create_icon";

export const Draft = createIcon(
  <>
    <path d="M12 3a9 9 0 0 1 0 18" />
    <path d="M12 21a9 9 0 0 1-9-9 9 9 0 0 1 9-9" strokeDasharray="3.5 4.9" strokeDashoffset={-2.2} />
    <path d="M8 12.3l2.8 2.8 5.2-5.7" />
  </>,
);
