/*
 * Draws a screen with one solid bar of text near its lower edge.
 */
import { createIcon, solid } from "./create_icon";

export const Caption = createIcon(
  <>
    <rect x={3} y={4.5} width={18} height={15} rx={2.5} />
    <rect {...solid} x={6.5} y={13} width={11} height={3} rx={1.5} />
  </>,
);
