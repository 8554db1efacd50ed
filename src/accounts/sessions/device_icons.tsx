/*
 * Draws the icons for the kinds of device and their systems; createIcon turns the shapes into
 * components that take a title.
 */
import { createIcon, solid } from "../../design/icons/create_icon";

export const Computer = createIcon(
  <>
    <rect x={4.5} y={4.5} width={15} height={11} rx={2.5} />
    <path d="M3 19.5h18" />
  </>,
);

export const Tablet = createIcon(
  <>
    <rect x={4.5} y={3} width={15} height={18} rx={2.5} />
    <circle {...solid} cx={12} cy={17.2} r={1.4} />
  </>,
);

export const Apple = createIcon(
  <>
    <path d="M12 8.5c-1.2-.9-2.4-1.2-3.6-1C5.7 8 4.5 10.5 5 13.5c.5 3.5 2.5 7 4.7 7 .9 0 1.4-.5 2.3-.5s1.4.5 2.3.5c2.2 0 4.2-3.5 4.7-7 .5-3-.7-5.5-3.4-6-1.2-.2-2.4.1-3.6 1z" />
    <path d="M12 8.5c0-2.5 1-4.5 3-5.5" />
  </>,
);

/**
 * Half a circle of radius 8.5 spans x from 3.5 to 20.5, so eyes and antennas mirror each other
 * about x = 12.
 */
export const Android = createIcon(
  <>
    <path d="M3.5 17.5a8.5 8.5 0 0 1 17 0z" />
    <path d="M7.5 10l-2-3.5M16.5 10l2-3.5" />
    <circle {...solid} cx={8.8} cy={14} r={1.2} />
    <circle {...solid} cx={15.2} cy={14} r={1.2} />
  </>,
);
