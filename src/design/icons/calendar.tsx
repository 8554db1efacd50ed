/*
 * Draws a calendar page with two rings on top and one day marked by a solid square.
 */
import { createIcon, solid } from "./create_icon";

export const Calendar = createIcon(
  <>
    <rect x={3.5} y={5} width={17} height={15.5} rx={2.5} />
    <path d="M3.5 10h17M8 2.8V6M16 2.8V6" />
    <rect {...solid} x={12.8} y={12.8} width={4.7} height={4.7} rx={1.2} />
  </>,
);
