/*
 * Draws a bell in outline, with a short stem on top and a solid clapper below.
 */
import { createIcon, solid } from "./create_icon";

export const Notifications = createIcon(
  <>
    <path d="M4.5 17h15c-1.3-1.2-2-2.6-2-4.3v-2.2a5.5 5.5 0 0 0-11 0v2.2c0 1.7-.7 3.1-2 4.3z" />
    <path d="M12 3v2" />
    <path {...solid} d="M9 19h6a3 3 0 0 1-6 0z" />
  </>,
);
