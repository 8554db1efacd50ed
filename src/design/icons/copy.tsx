/*
 * Draws two sheets, the back one only where the front leaves it visible.
 */
import { createIcon } from "./create_icon";

export const Copy = createIcon(
  <>
    <rect x={8.5} y={8.5} width={12} height={12} rx={2.5} />
    <path d="M5 15.5A1.5 1.5 0 0 1 3.5 14V6A2.5 2.5 0 0 1 6 3.5h8A1.5 1.5 0 0 1 15.5 5" />
  </>,
);
