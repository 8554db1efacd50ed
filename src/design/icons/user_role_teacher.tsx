/*
 * Draws a board on two legs, with two lines of writing and a solid dot.
 */
import { createIcon, solid } from "./create_icon";

export const UserRoleTeacher = createIcon(
  <>
    <rect x={3} y={4} width={18} height={12} rx={2} />
    <path d="M9 20.5l1.5-4M15 20.5l-1.5-4M7 8.5h6M7 11.8h3.5" />
    <circle {...solid} cx={16.3} cy={10.3} r={1.7} />
  </>,
);
