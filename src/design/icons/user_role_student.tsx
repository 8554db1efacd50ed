/*
 * Draws a school bag with a handle, a short line across and a solid pocket at the bottom.
 */
import { createIcon, solid } from "./create_icon";

export const UserRoleStudent = createIcon(
  <>
    <path d="M5 20.5v-8.5a7 7 0 0 1 14 0v8.5z" />
    <path d="M9.5 5.5V4.5a2.5 2.5 0 0 1 5 0v1" />
    <path {...solid} d="M8 14.5h8v6H8z" />
    <path d="M9.5 10.5h5" />
  </>,
);
