/*
 * Draws a film camera in outline, with a filled wedge for its lens.
 */
import { createIcon } from "./create_icon";

export const Video = createIcon(
  <>
    <rect x={2.5} y={5.5} width={13} height={13} rx={2.5} />
    <path fill="currentColor" d="M18.5 11l2.8-2v6l-2.8-2z" />
  </>,
);
