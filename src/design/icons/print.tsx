/*
 * Draws a printer with paper above, a sheet coming out below and a solid dot for its lamp.
 */
import { createIcon, solid } from "./create_icon";

export const Print = createIcon(
  <>
    <path d="M7 8V3.5h10V8M7 17H5.5A2.5 2.5 0 0 1 3 14.5v-4A2.5 2.5 0 0 1 5.5 8h13a2.5 2.5 0 0 1 2.5 2.5v4a2.5 2.5 0 0 1-2.5 2.5H17" />
    <path d="M7 13.5h10v7H7z" />
    <circle {...solid} cx={17.5} cy={11} r={1.1} />
  </>,
);
