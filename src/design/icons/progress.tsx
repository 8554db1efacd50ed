/*
 * Draws a graduation cap, its tassel a line that ends in a solid dot.
 */
import { createIcon, solid } from "./create_icon";

export const Progress = createIcon(
  <>
    <path d="M11.5 4.5l9 4.5-9 4.5-9-4.5z" />
    <path d="M6 11.5v4.3c0 1.5 2.4 2.7 5.5 2.7s5.5-1.2 5.5-2.7v-4.3" />
    <path d="M20.5 9v5.5" />
    <circle {...solid} cx={20.5} cy={16.5} r={1.8} />
  </>,
);
