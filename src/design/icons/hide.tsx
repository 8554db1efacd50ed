/*
 * Draws an eye struck through, its outline broken where the stroke crosses it.
 */
import { createIcon } from "./create_icon";

export const Hide = createIcon(
  <>
    <path d="M9.5 6a10 10 0 0 1 2.5-.3c4 0 7.2 2.1 9.5 6.3a14 14 0 0 1-2.6 3.4M6 7.6A13 13 0 0 0 2.5 12c2.3 4.2 5.5 6.3 9.5 6.3 1.6 0 3-.3 4.3-1" />
    <path d="M4 3.5l16 17" />
  </>,
);
