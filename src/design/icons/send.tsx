/*
 * Draws a paper plane with its fold; it is directional, as it flies forward.
 */
import { createIcon } from "./create_icon";

export const Send = createIcon(
  <>
    <path d="M20.5 3.5L3.5 10l7 3.5 3.5 7z" />
    <path d="M20.5 3.5l-10 10" />
  </>,
  { isDirectional: true },
);
