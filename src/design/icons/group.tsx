/*
 * Draws a solid person in front of two others, who are outlined only where they would show beside
 * the first.
 */
import { createIcon, solid } from "./create_icon";

export const Group = createIcon(
  <>
    <circle {...solid} cx={12} cy={9} r={3.2} />
    <path {...solid} d="M5.8 20v-1.2a5 5 0 0 1 5-5h2.4a5 5 0 0 1 5 5V20z" />
    <path d="M6 10.8A2.6 2.6 0 1 1 7.3 5.7M3 16.5a4 4 0 0 1 1.7-2.8M18 10.8a2.6 2.6 0 1 0-1.3-5.1M21 16.5a4 4 0 0 0-1.7-2.8" />
  </>,
);
