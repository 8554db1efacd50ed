/*
 * Draws one solid dot tied by lines to two outlined ones, stacked on the right.
 */
import { createIcon, solid } from "./create_icon";

export const Share = createIcon(
  <>
    <path d="M8.2 10.8l7.5-4M8.2 13.2l7.5 4" />
    <circle {...solid} cx={6} cy={12} r={3} />
    <circle cx={18} cy={5.7} r={2.7} />
    <circle cx={18} cy={18.3} r={2.7} />
  </>,
);
