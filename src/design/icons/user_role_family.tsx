/*
 * Draws a grown-up in outline and a solid child in front; the grown-up's shoulder ends where the
 * child begins.
 */
import { createIcon, solid } from "./create_icon";

export const UserRoleFamily = createIcon(
  <>
    <circle cx={8.5} cy={7} r={3.5} />
    <path d="M2.5 20v-2.5a5 5 0 0 1 5-5h2a5 5 0 0 1 3 1" />
    <circle {...solid} cx={17} cy={12.5} r={2.8} />
    <path {...solid} d="M12 21.5v-1a4 4 0 0 1 4-4h2a4 4 0 0 1 4 4v1z" />
  </>,
);
