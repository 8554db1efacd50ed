/*
 * Draws an envelope, with one bent line for its flap.
 */
import { createIcon } from "./create_icon";

export const Mail = createIcon(
  <>
    <rect x={3} y={5} width={18} height={14} rx={2.5} />
    <path d="M3.8 7.5L12 13l8.2-5.5" />
  </>,
);
