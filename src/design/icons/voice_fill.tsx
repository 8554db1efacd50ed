/*
 * Draws a microphone whose holder is a filled shape instead of a line; only the stand is still
 * drawn with lines.
 */
import { createIcon, solid } from "./create_icon";

export const VoiceFill = createIcon(
  <>
    <rect {...solid} x={8.5} y={2.5} width={7} height={12} rx={3.5} />
    <path {...solid} d="M12 19.5a8 8 0 0 1-8-8 1 1 0 0 1 2 0 6 6 0 0 0 12 0 1 1 0 0 1 2 0 8 8 0 0 1-8 8z" />
    <path d="M12 18.5v2.8M8.5 21.3h7" />
  </>,
);
