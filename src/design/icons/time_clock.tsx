/*
 * Fills a clock face; `evenodd` leaves the hands as a hole, so the background shows through them.
 */
import { createIcon, solid } from "./create_icon";

export const TimeClock = createIcon(
  <path
    {...solid}
    fillRule="evenodd"
    d="M12 2a10 10 0 1 0 0 20 10 10 0 0 0 0-20zm-1 4.8a1 1 0 0 1 2 0v4.7l3.2 2.1a1 1 0 0 1-1.1 1.7l-3.7-2.4a1 1 0 0 1-.4-.9z"
  />,
);
