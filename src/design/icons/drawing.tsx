/*
 * Draws a slanting pencil in outline, with a solid tip at the lower left.
 */
import { createIcon, solid } from "./create_icon";

export const Drawing = createIcon(
  <>
    <path d="M4 20l1.2-4.7L15.8 4.7a2.3 2.3 0 0 1 3.3 0l.2.2a2.3 2.3 0 0 1 0 3.3L8.7 18.8z" />
    <path {...solid} d="M3 21.3l1.7-6 4.3 4.3z" />
  </>,
);
