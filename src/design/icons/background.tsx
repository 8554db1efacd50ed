/*
 * Draws a framed picture whose solid hills fill the bottom of the frame.
 */
import { createIcon, solid } from "./create_icon";

export const Background = createIcon(
  <>
    <rect x={3.5} y={3.5} width={17} height={17} rx={2.5} />
    <path {...solid} d="M4 15.5l5-4.5 4.5 4 2.5-2 4 3.5V18a2.2 2.2 0 0 1-2.2 2.2H6.2A2.2 2.2 0 0 1 4 18z" />
  </>,
);
