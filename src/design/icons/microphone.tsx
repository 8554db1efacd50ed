/*
 * Draws a microphone on a stand; a radius of half its width makes the ends round.
 */
import { createIcon, solid } from "./create_icon";

export const Microphone = createIcon(
  <>
    <rect {...solid} x={8.5} y={2.5} width={7} height={12} rx={3.5} />
    <path d="M5 11.5a7 7 0 0 0 14 0M12 18.5v2.8M8.5 21.3h7" />
  </>,
);
