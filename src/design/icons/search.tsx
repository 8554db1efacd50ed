/*
 * Draws a magnifying glass, its handle towards the lower right.
 */
import { createIcon } from "./create_icon";

export const Search = createIcon(
  <>
    <circle cx={10.5} cy={10.5} r={7} />
    <path d="M16 16l5 5" />
  </>,
);
